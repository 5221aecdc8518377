/**
 * Writes the mails in which HR tells the player which employees have gained a level or a rating. The mails wait until the
 * player's flight is over.
 */
import type { EmployeeLicenceRating, HiredEmployee } from '../../rules/records/staff.ts';
import { findFirstHr } from '../../rules/staff/assignedHrStaff.ts';
import { roleName } from '../looks/staffLook.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';

type Member = Pick<
  HiredEmployee,
  'name' | 'name_kr' | 'name_jp' | 'role' | 'grade' | 'status' | 'current_level' | 'current_rating' | 'server_instance_id'
>;

/** The level and the rating of an employee as the server has confirmed them. */
type ConfirmedProgress = Pick<HiredEmployee, 'current_level' | 'current_rating'> & { readonly instance_id: string };

/** The values that are filled into the texts of the mails. */
type News = Readonly<{ name: string; role: string }>;
type LevelUp = News & Readonly<{ grade: string; prev: number; level: number }>;
type RatingUpgrade = News & Readonly<{ prev: string; next: string }>;

let pendingLevelUps: LevelUp[] = [];
let pendingRatingUpgrades: RatingUpgrade[] = [];
let pendingHrName: string | null = null;

const nameOf = (member: Member): string => getEmpName(member) ?? member.name;

/**
 * Notes an employee's new level or rating for the next mails. `staff` is the list before the change. The first HR employee in
 * this list who is at work signs the mails.
 */
const queueNews = (staff: readonly Member[], member: Member, level: number, rating: EmployeeLicenceRating | null): void => {
  const news = { name: nameOf(member), role: roleName(member.role) };
  const hasRisen = level > member.current_level;
  const isRated = rating !== null && rating !== member.current_rating;
  if (hasRisen) pendingLevelUps.push({ ...news, grade: member.grade, prev: member.current_level, level });
  if (isRated) pendingRatingUpgrades.push({ ...news, prev: member.current_rating ?? '?', next: rating });
  if (!hasRisen && !isRated) return;
  const sender = findFirstHr(staff);
  pendingHrName = sender ? nameOf(sender) : null;
};

/** Notes a level or rating that the page itself has computed, before the server confirms it. */
export const queueEmployeeProgressEmails = (
  staff: readonly Member[],
  before: Member,
  { current_level, current_rating }: Member,
): void => queueNews(staff, before, current_level, current_rating);

export const queueAuthoritativeEmployeeProgressEmails = (
  before: readonly Member[],
  confirmed: readonly ConfirmedProgress[],
): void => {
  const known = new Map(before.map((member) => [member.server_instance_id, member]));
  for (const { instance_id, current_level, current_rating } of confirmed) {
    const member = known.get(instance_id);
    if (member && current_level > member.current_level) queueNews(before, member, current_level, current_rating || null);
  }
};

interface Mail {
  readonly subject: string;
  readonly body: string;
}

const describeLevelUps = (levelUps: readonly LevelUp[], from: string): Mail | null => {
  const [first, ...others] = levelUps;
  if (!first) return null;
  if (others.length === 0) {
    const n = first.level - first.prev;
    const suffix = n > 1 ? fill(t('stf_email_levelup_suffix'), { n }) : '';
    return {
      subject: fill(t('stf_email_levelup_subject'), { ...first, suffix }),
      body: fill(t('stf_email_levelup_body'), { ...first, from }),
    };
  }
  const roles = [...new Set(levelUps.map(({ role }) => role))];
  const groups = roles.map((role) => {
    const lines = levelUps.filter((each) => each.role === role).map((each) => fill(t('stf_email_levelup_batch_line'), each));
    return [`[${role}]`, ...lines].join('\n');
  });
  return {
    subject: fill(t('stf_email_levelup_batch_subject'), { n: levelUps.length }),
    body: [t('stf_email_levelup_batch_header'), ...groups, fill(t('stf_email_levelup_batch_footer'), { from })].join('\n\n'),
  };
};

const describeRatings = (upgrades: readonly RatingUpgrade[], from: string): Mail | null => {
  const [first, ...others] = upgrades;
  if (!first) return null;
  if (others.length === 0) {
    return { subject: fill(t('stf_email_rating_subject'), first), body: fill(t('stf_email_rating_body'), { ...first, from }) };
  }
  const lines = upgrades.map((each) => fill(t('stf_email_rating_batch_line'), each)).join('\n');
  return {
    subject: fill(t('stf_email_rating_batch_subject'), { n: upgrades.length }),
    body: [t('stf_email_rating_batch_header'), lines, fill(t('stf_email_rating_batch_footer'), { from })].join('\n\n'),
  };
};

export const flushPendingLevelUpEmails = (): void => {
  const from = pendingHrName ?? t('stf_hr_team');
  const mails = [describeLevelUps(pendingLevelUps, from), describeRatings(pendingRatingUpgrades, from)].filter(
    (mail) => mail !== null,
  );
  pendingLevelUps = [];
  pendingRatingUpgrades = [];
  pendingHrName = null;
  if (mails.length === 0) return;
  for (const mail of mails) {
    // If the mail can't be written, the player still finds the news on the staff screen.
    window.emailsAPI?.add({ type: 'SYSTEM', from_name: from, ...mail, auto_delete: 1 }).catch(() => undefined);
  }
  sendEventWithinPage('wl:email-added');
};
