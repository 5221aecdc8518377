/** What a mission pays before crew, weather and place count. Whole dollars. */
import type { AircraftCategory } from '../records/aircraft.ts';
import type { ActiveMission, CompetitiveClass, MissionType } from '../records/mission.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';

/** Fares by mission class and by category of the catalogue. Dollars a nautical mile for each passenger ... */
const PER_PAX_RATE: Readonly<Record<string, number>> = {
  Single: 2.5,
  Multi: 2.4,
  Jet: 1.85,
  Airliner: 1.1,
  'Single Piston': 2.5,
  'Multi Piston': 2.4,
  Turboprop: 1.8,
};
const OTHER_PAX_RATE = 1.4;
/** ... and for each kilogram. */
const PER_KG_RATE: Readonly<Record<string, number>> = {
  Single: 0.027,
  Multi: 0.016,
  Jet: 0.0042,
  Airliner: 0.0055,
  'Single Piston': 0.027,
  'Multi Piston': 0.016,
  Turboprop: 0.0115,
};
const OTHER_KG_RATE = 0.01;

const MISSION_MULT: Readonly<Partial<Record<MissionType, number>>> = { VIP: 1.5, MEDEVAC: 2, Charter: 1.3, Smuggling: 5 };

/** The types with a fare. Training flights carry people, but nobody pays for them. */
export const PAX_BASED_TYPES: readonly MissionType[] = ['PAX', 'VIP', 'MEDEVAC', 'Charter'];
const CARGO_BASED_TYPES: readonly MissionType[] = ['Cargo', 'Smuggling'];

export const missionPassengerCount = (maxPax: number | null | undefined, loadFactor: number): number => {
  const load = Number.isFinite(loadFactor) ? Math.min(1, Math.max(0, loadFactor)) : 0;
  return maxPax ? Math.min(maxPax, Math.max(1, Math.round(maxPax * load))) : Math.round(load * 3);
};

export const missionCargoKg = (cargoCapKg: number | null | undefined, loadFactor: number): number =>
  cargoCapKg ? Math.max(1, Math.round(cargoCapKg * loadFactor)) : Math.round(loadFactor * 400);

/** The fare of the type. */
export const calcReward = (
  distanceNm: number,
  missionType: MissionType,
  variation: number,
  loadFactor: number,
  category: string,
  maxPax: number | null | undefined,
  cargoCapKg: number | null | undefined,
): number => {
  const typeMult = MISSION_MULT[missionType] ?? 1;
  // Other orders of the factors round some fares the other way.
  if (PAX_BASED_TYPES.includes(missionType)) {
    const rate = PER_PAX_RATE[category] ?? OTHER_PAX_RATE;
    return Math.round(distanceNm * rate * missionPassengerCount(maxPax, loadFactor) * variation * typeMult);
  }
  if (CARGO_BASED_TYPES.includes(missionType)) {
    const rate = PER_KG_RATE[category] ?? OTHER_KG_RATE;
    return Math.round(distanceNm * rate * missionCargoKg(cargoCapKg, loadFactor) * typeMult * variation);
  }
  return 0;
};

/** From here on leases cost fixed fees, and competitive contracts bring half the experience. */
const ECONOMY_REBALANCE_EFFECTIVE_AT = '2026-10-23T13:30:00.000Z';
export const ECONOMY_REBALANCE_EFFECTIVE_MS = parseServerTimeMs(ECONOMY_REBALANCE_EFFECTIVE_AT);

/** From here on jets and airliners earn less cash: not the same instant. */
const CASH_REWARD_EFFECTIVE_AT = '2026-10-23T15:25:00.000Z';

/** Missions of the board, competitive contracts, missions that hired crews fly alone. */
type RewardKind = 'ordinary' | 'global' | 'ai';
type CashRates = Readonly<Record<RewardKind, Readonly<Record<'Jet' | 'Airliner', number>>>>;

interface CashRewardPolicy {
  readonly version: string;
  /** Null for the first. */
  readonly effectiveAt: string | null;
  readonly rates: CashRates;
}

/** Oldest first. Signed missions name their version, so that none may ever be removed. */
const CASH_REWARD_POLICIES = [
  {
    version: 'legacy',
    effectiveAt: null,
    rates: { ordinary: { Jet: 1, Airliner: 1 }, global: { Jet: 1, Airliner: 1 }, ai: { Jet: 1, Airliner: 1 } },
  },
  {
    version: 'jet-airliner-cash-v1',
    effectiveAt: CASH_REWARD_EFFECTIVE_AT,
    rates: { ordinary: { Jet: 0.85, Airliner: 0.7 }, global: { Jet: 0.85, Airliner: 0.7 }, ai: { Jet: 0.85, Airliner: 0.75 } },
  },
] as const satisfies readonly CashRewardPolicy[];
export type CashPolicyVersion = (typeof CASH_REWARD_POLICIES)[number]['version'];

type Instant = number | Date | string | null | undefined;

// Without a zone it means UTC, whichever way date and time are joined. No switch lies within a second.
const withoutZone = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d)(?:\.\d+)?$/;

const instantMs = (instant: Instant): number =>
  typeof instant === 'string' ? parseServerTimeMs(instant.replace(withoutZone, '$1 $2')) : (instant?.valueOf() ?? Number.NaN);

/** An instant that can't be read counts as before the first switch. */
export const cashRewardPolicyAt = (instant: Instant): CashPolicyVersion => {
  const at = instantMs(instant);
  const inForce = CASH_REWARD_POLICIES.findLast(({ effectiveAt }) => effectiveAt === null || Date.parse(effectiveAt) <= at);
  return inForce?.version ?? 'legacy';
};

const cashRewardMultiplier = (kind: RewardKind, category: string, version: string | null | undefined): number => {
  const policy = CASH_REWARD_POLICIES.find((one) => one.version === (version || 'legacy'));
  if (!policy) throw new Error('UNKNOWN_CASH_REWARD_POLICY');
  return category === 'Jet' || category === 'Airliner' ? policy.rates[kind][category] : 1;
};

export const applyCashRewardPolicy = (
  baseFare: number,
  kind: RewardKind,
  category: string,
  version: string | null | undefined,
): number => Math.round(baseFare * cashRewardMultiplier(kind, category, version));

/** Of the types that may fly them. */
export const COMPETITIVE_CATEGORY = {
  TURBOPROP: 'Turboprop',
  MULTI_PISTON: 'Multi Piston',
  JET: 'Jet',
  AIRLINER: 'Airliner',
} as const satisfies Readonly<Record<CompetitiveClass, AircraftCategory>>;

type PricedMission = Partial<
  Pick<
    ActiveMission,
    | 'aircraftCategory'
    | 'resolvedCategory'
    | 'rewardCategory'
    | 'reward'
    | 'isCompetitive'
    | 'competitiveRequiredClass'
    | 'competitiveBaseRewardOverride'
    | 'token'
    | 'cashPolicyVersion'
  >
>;

export const resolveMissionAircraftCategory = (mission: PricedMission): string =>
  mission.isCompetitive && mission.competitiveRequiredClass
    ? COMPETITIVE_CATEGORY[mission.competitiveRequiredClass]
    : mission.resolvedCategory || mission.aircraftCategory || 'Single Piston';

/** False for one that was signed under the rules of a later version: only the server can price it. */
export const canPriceMission = ({ token, cashPolicyVersion, isCompetitive }: PricedMission): boolean =>
  isCompetitive || !token || CASH_REWARD_POLICIES.some(({ version }) => version === (cashPolicyVersion || 'legacy'));

/** A signed mission keeps the cash policy that it was signed under; a contract pays what was claimed. */
export const resolveMissionBaseReward = (
  mission: PricedMission,
  calculatedFare: number,
  { now, category = mission.rewardCategory || resolveMissionAircraftCategory(mission) }: { now: ServerMs; category?: string },
): number => {
  if (mission.isCompetitive) return mission.competitiveBaseRewardOverride ?? mission.reward ?? calculatedFare;
  const version = mission.token ? mission.cashPolicyVersion : cashRewardPolicyAt(now);
  return applyCashRewardPolicy(calculatedFare, 'ordinary', category, version);
};
