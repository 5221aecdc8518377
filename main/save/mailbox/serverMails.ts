/** Notices and rewards that the server sends by mail. */
import type { Database } from 'better-sqlite3';
import { type Language, languages } from '../../../rules/records/columns.ts';
import type { EmailRow, MailTranslations } from '../../../rules/records/mail.ts';
import { fieldsOf, textOf } from '../../untypedFields.ts';
import { mailLanguage, readMailLanguage } from './mailTexts.ts';

const categories = ['NOTICE', 'MAINTENANCE', 'EVENT', 'REWARD'] as const;

interface RewardMail {
  readonly campaign_id: string;
  readonly subject: string;
  readonly body: string;
  /** Currency to be claimed; 0 for a notice. */
  readonly special_amount: number;
  readonly category?: (typeof categories)[number];
  readonly translations?: MailTranslations;
  readonly created_at: string;
  readonly claimed_at: string | null;
}

const rewardTeam = { ko: '보상 우편', en: 'Reward Mail', ja: '報酬メール' } satisfies Record<Language, string>;

export const rewardMailSender = (db: Database): string => rewardTeam[readMailLanguage(db)];

/** All mails or none. */
export const projectRewardMails = (db: Database, mails: unknown, sender: string): void => {
  validateRewardMails(mails);
  db.transaction(() => {
    for (const mail of mails) writeTrustedRewardEmail(db, mail, sender);
  })();
};

/** Deleted notices and rewards claimed elsewhere don't come back. A claim, once known, stays. */
const writeTrustedRewardEmail = (db: Database, mail: RewardMail, sender: string): void => {
  const row = {
    type: mail.category ?? 'REWARD',
    from_name: sender,
    subject: mail.subject,
    body: mail.body,
    created_at: mail.created_at,
    campaign_id: mail.campaign_id,
    special_amount: mail.special_amount,
    claimed_at: mail.claimed_at || null,
    translations: mail.translations ? JSON.stringify(mail.translations) : null,
  };
  if (!row.claimed_at) {
    db.prepare(
      `INSERT INTO emails (type, from_name, subject, body, auto_delete, created_at, server_reward_mail_id,
         attached_special_currency, server_mail_translations)
       SELECT @type, @from_name, @subject, @body, 0, @created_at, @campaign_id, @special_amount, @translations
       WHERE NOT EXISTS (SELECT 1 FROM deleted_server_notices WHERE campaign_id = @campaign_id)
       ON CONFLICT (server_reward_mail_id) DO NOTHING`,
    ).run(row);
  }
  db.prepare(
    `UPDATE emails SET type = @type, from_name = @from_name, subject = @subject, body = @body, auto_delete = 0,
       attached_special_currency = @special_amount, server_mail_translations = @translations,
       claimed_at = COALESCE(claimed_at, @claimed_at)
     WHERE server_reward_mail_id = @campaign_id`,
  ).run(row);
};

export const validateRewardMails: (raw: unknown) => asserts raw is readonly RewardMail[] = (raw) => {
  if (!Array.isArray(raw) || !raw.every(isRewardMail)) throw new Error('REWARD_MAIL_RESPONSE_INVALID');
};

const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

export const isCampaignId = (raw: unknown): raw is string => typeof raw === 'string' && UUID_V4.test(raw);

const isRewardMail = (raw: unknown): boolean => {
  const { campaign_id, subject, body, special_amount, category, translations, created_at, claimed_at } = fieldsOf(raw);
  return (
    isCampaignId(campaign_id) &&
    [subject, body, created_at].every((text) => typeof text === 'string') &&
    Number.isSafeInteger(special_amount) &&
    Number(special_amount) >= 0 &&
    (category === undefined || (categories as readonly unknown[]).includes(category)) &&
    (translations === undefined ? Number(special_amount) > 0 : validTranslations(translations)) &&
    (claimed_at === null || typeof claimed_at === 'string')
  );
};

const validTranslations = (raw: unknown): raw is MailTranslations =>
  languages.every((language) => {
    const { subject, body } = fieldsOf(fieldsOf(raw)[language]);
    return textOf(subject).trim() !== '' && textOf(body).trim() !== '';
  });

const teamNames: Readonly<Record<Language, string>> = {
  ko: 'Wingloom 운영팀',
  en: 'Wingloom Team',
  ja: 'Wingloom 運営チーム',
};

/** The mails as the player reads them. What the save holds stays as it is, for another language. */
export const localizeServerEmails = (rows: readonly EmailRow[], language: unknown): EmailRow[] => {
  const shown = mailLanguage(language);
  return rows.map((row) => {
    const translations = row.server_reward_mail_id ? readTranslations(row.server_mail_translations) : null;
    if (!translations) return row;
    const { subject, body } = translations[shown];
    return { ...row, subject, body, from_name: teamNames[shown] };
  });
};

const readTranslations = (json: string | null): MailTranslations | null => {
  try {
    const translations: unknown = JSON.parse(json ?? 'null');
    return validTranslations(translations) ? translations : null;
  } catch {
    // Then the mail is shown as the server first wrote it.
    return null;
  }
};
