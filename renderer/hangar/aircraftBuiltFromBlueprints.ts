/** Finishes aircraft that the save still lists as being built: chooses their grade at random, and sends the player a mail. */
import { useEffect } from 'react';
import { CRAFT_DEFS, type CraftableAircraft } from '../../rules/fleet/aircraftCrafting.ts';
import { getHubMechanicsNotOnStrike } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { getMaintenanceKey } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { generateRegistration } from '../../rules/fleet/registration.ts';
import {
  type CatalogueAircraft,
  type CraftedAircraftGrade,
  gradesOfAircraftFromBlueprints,
  type OwnedAircraftRow,
} from '../../rules/records/aircraft.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { absentIfUnfit, number, oneOf, parseAndCheckJson, shapeWithFields, text, withDefault } from '../../rules/valueShapes.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { gameProgressStorage } from '../state/gameProgressStorage.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { findAircraftByServerId, usePlayerStore } from '../state/playerStore.ts';
import { readAnswerData } from '../state/serverAnswers.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { fill, t } from '../texts/texts.ts';
import { callEachMinute } from '../time/callEachMinute.ts';

interface CraftJob {
  /** Milliseconds since the epoch. */
  readonly startMs: number;
  readonly totalMs: number;
  readonly mechanicName: string;
  /** The server's id of the aircraft. If an old save lacks this id, the page itself adds the aircraft to the fleet. */
  readonly instanceId?: string;
  /** `grade` and `registration` are chosen at random only once, even if the job has to be repeated. */
  readonly grade?: CraftedAircraftGrade;
  readonly registration?: string;
}

const keyOf = ({ key }: CraftableAircraft): string => `wl_craft_${key}`;

const craftJob = shapeWithFields<CraftJob>({
  startMs: number,
  totalMs: number,
  mechanicName: withDefault(text, ''),
  instanceId: absentIfUnfit(text),
  grade: absentIfUnfit(oneOf(...gradesOfAircraftFromBlueprints)),
  registration: absentIfUnfit(text),
});

const readJob = (plan: CraftableAircraft): CraftJob | null =>
  parseAndCheckJson(gameProgressStorage.getItem(keyOf(plan)), craftJob);

/**
 * Chooses the grade of a new aircraft. `roll` is a random number from 0 to 1. The hub's first mechanic with the skill M05 makes
 * better grades more likely.
 */
export const pickCraftedAircraftGrade = (mechanics: readonly HiredEmployee[], roll: number): CraftedAircraftGrade => {
  const skill = mechanics.flatMap(({ skills }) => skills.find(({ skill_id }) => skill_id === 'M05') ?? [])[0];
  const bonus = 100 * (skill?.val_r ?? 0);
  const [plain, good, best] = [Math.max(0, 60 - 2 * bonus), 30 + bonus, 10 + bonus];
  const drawn = roll * (plain + good + best);
  if (drawn < plain) return 'R';
  return drawn < plain + good ? 'SR' : 'SSR';
};

const randomShare = (): number => (crypto.getRandomValues(new Uint32Array(1))[0] ?? 0) / 0xffffffff;

type Papers = Pick<OwnedAircraftRow, 'registration' | 'reg' | 'reg_country' | 'reg_date' | 'prev_owner'>;

const takeFromServer = async (instanceId: string, grade: CraftedAircraftGrade, papers: Papers): Promise<void> => {
  // If the server doesn't answer, this throws an error, and the job is repeated later.
  await readAnswerData(window.v1API.aircraftCraftGrade(instanceId, grade));
  refreshMovementProjection();
  const built = findAircraftByServerId(instanceId);
  if (!built) throw new Error('CRAFT_PROJECTION_MISSING');
  if (!built.registration) await window.gameStateAPI.upsertAircraft({ id: built.id, ...papers });
};

const addHere = async (
  { aircraftId, fallbackName }: CraftableAircraft,
  type: CatalogueAircraft | null,
  papers: Papers & Pick<OwnedAircraftRow, 'craft_grade'>,
): Promise<void> => {
  const { hubIcaos, currentAirportIcao } = usePlayerStore.getState();
  const lifeWeeks = type?.base_life_weeks ?? 52;
  const lifeHours = type?.total_life_hours ?? 175;
  await window.gameStateAPI.upsertAircraft({
    aircraft_id: aircraftId,
    name: type?.display_name || fallbackName,
    short_name: type?.short_name ?? '',
    type: type?.category ?? '',
    category: getMaintenanceKey(type?.category ?? ''),
    size: type?.size ?? 'small',
    range_nm: type?.range_nm ?? 0,
    image_key: type?.image_key ?? '',
    cargo_capacity_kg: type?.cargo_capacity_kg ?? 0,
    max_pax: type?.max_pax ?? 0,
    maintenance_cost: type?.maintenance_cost ?? null,
    crew_required: type?.crew_required ?? 1,
    base_life_weeks: lifeWeeks,
    remaining_life_base: lifeWeeks,
    remaining_life_hours: lifeHours,
    max_life_hours: lifeHours,
    status: '대기중',
    ai_status: 'AWAITING_APPROVAL',
    parked_icao: hubIcaos[0] ?? currentAirportIcao,
    hub_visited: 1,
    hobbs_hours: 0,
    // `ai_status_backfilled` and the two columns after it mark this row as up to date. Otherwise the program would convert it
    // like a row from an older version.
    ai_status_backfilled: 1,
    life_hours_rebalanced_2026: 1,
    life_hours_rebalanced_2026_v2: 1,
    ...papers,
  });
};

export const finishCraftingJob = async (plan: CraftableAircraft, job: CraftJob): Promise<void> => {
  const [hub] = usePlayerStore.getState().hubIcaos;
  const [airport, type, saved] = await Promise.all([
    hub ? window.airportsAPI.getByIcao(hub) : null,
    window.aircraftAPI.getById(plan.aircraftId),
    window.gameStateAPI.getAircraft(),
  ]);
  const reg_country = airport?.iso_country ?? '';
  const mechanics = getHubMechanicsNotOnStrike(useStaffStore.getState().employees, hub);
  const marks = new Set([...usePlayerStore.getState().aircraft, ...saved].flatMap(({ registration }) => registration || []));
  const { grade = pickCraftedAircraftGrade(mechanics, randomShare()) } = job;
  // Earlier versions chose registrations with "XX-", which belong to no country. They are replaced.
  const kept = job.registration?.startsWith('XX-') ? null : job.registration;
  const registration = kept || generateRegistration(reg_country, type ?? undefined, marks, { rng: Math.random });
  gameProgressStorage.setItem(keyOf(plan), JSON.stringify({ ...job, grade, registration }));

  const papers = { registration, reg: registration, reg_country, reg_date: new Date().toISOString(), prev_owner: 'CRAFTED' };
  if (job.instanceId) await takeFromServer(job.instanceId, grade, papers);
  // An earlier attempt that failed might already have added the aircraft to the save.
  else if (!saved.some((each) => each.registration === registration))
    await addHere(plan, type, { ...papers, craft_grade: grade });
  refreshMovementProjection();
  const name = type?.display_name || plan.fallbackName;
  await window.emailsAPI.add({
    type: 'CRAFT_COMPLETE',
    from_name: job.mechanicName || t('hgr_maint_team'),
    subject: fill(t('hgr_craft_email_subject'), { name }),
    body: fill(t('hgr_craft_email_body'), { name }),
    auto_delete: 1,
    // If the job has to be repeated, the mail is recognised by this text, and isn't stored a second time.
    delete_trigger: `CRAFT_COMPLETE:${job.instanceId ?? registration}`,
    related_icao: null,
  });
  sendEventWithinPage('wl:email-added');
  gameProgressStorage.removeItem(keyOf(plan));
};

/** The least time between two attempts. It is shorter than a minute, so that each check by `callEachMinute` tries again. */
const RETRY_MS = 30_000;

/**
 * Whether the job can be finished now. If the company is on the server, a job without `instanceId` has to wait, because the
 * server would remove an aircraft that it doesn't know.
 */
const mayFinish = ({ instanceId }: CraftJob): boolean => Boolean(instanceId) || !usePlayerStore.getState().nextSettlementAt;

export const finishDueCraftingJobs = (): (() => void) => {
  const askAgainAt = new Map<string, number>();
  const look = () => {
    const now = Date.now();
    for (const plan of CRAFT_DEFS) {
      const job = readJob(plan);
      if (!job || !mayFinish(job) || now - job.startMs < job.totalMs || now < (askAgainAt.get(plan.key) ?? 0)) continue;
      askAgainAt.set(plan.key, now + RETRY_MS);
      finishCraftingJob(plan, job).catch((error) => console.error('[craft] committed projection failed', error));
    }
  };
  look();
  return callEachMinute(look);
};

export const useCraftingJobCompletion = (): void => useEffect(finishDueCraftingJobs, []);
