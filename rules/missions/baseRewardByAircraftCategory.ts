/** Computes the base reward of a mission in whole dollars, without the bonuses for crew, weather, region and airport. */
import type { AircraftCategory } from '../records/aircraft.ts';
import type { ActiveMission, ContractAircraftClass, MissionType } from '../records/mission.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';

/** Dollars per passenger and nautical mile, by mission class or by category of the catalogue. */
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
/** Dollars per kilogram and nautical mile, by mission class or by category of the catalogue. */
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

/** The mission types that are paid per passenger. Training flights carry people, too, but earn no fare. */
export const PAX_BASED_TYPES: readonly MissionType[] = ['PAX', 'VIP', 'MEDEVAC', 'Charter'];
const CARGO_BASED_TYPES: readonly MissionType[] = ['Cargo', 'Smuggling'];

export const missionPassengerCount = (maxPax: number | null | undefined, loadFactor: number): number => {
  const load = Number.isFinite(loadFactor) ? Math.min(1, Math.max(0, loadFactor)) : 0;
  return maxPax ? Math.min(maxPax, Math.max(1, Math.round(maxPax * load))) : Math.round(load * 3);
};

export const missionCargoKg = (cargoCapKg: number | null | undefined, loadFactor: number): number =>
  cargoCapKg ? Math.max(1, Math.round(cargoCapKg * loadFactor)) : Math.round(loadFactor * 400);

/** Returns the fare, which is 0 for mission types without a fare, such as training flights. */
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
  // The factors must stay in this order. In another order, some fares would be rounded differently.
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

/** From this time on, leases cost fixed fees, and competitive contracts bring half the experience. */
const ECONOMY_REBALANCE_EFFECTIVE_AT = '2026-10-23T13:30:00.000Z';
export const ECONOMY_REBALANCE_EFFECTIVE_MS = parseServerTimeMs(ECONOMY_REBALANCE_EFFECTIVE_AT);

/** From this time on, jets and airliners earn less cash. `ECONOMY_REBALANCE_EFFECTIVE_AT` is an earlier, separate change. */
const CASH_REWARD_EFFECTIVE_AT = '2026-10-23T15:25:00.000Z';

/** "global" means competitive contracts, "ai" missions that hired crews fly alone. */
type RewardKind = 'ordinary' | 'global' | 'ai';
type CashRates = Readonly<Record<RewardKind, Readonly<Record<'Jet' | 'Airliner', number>>>>;

interface CashRewardPolicy {
  readonly version: string;
  /** When the policy came into force. Null for the first policy. */
  readonly effectiveAt: string | null;
  readonly rates: CashRates;
}

/**
 * The cash policies, which set the rates for jets and airliners. The oldest comes first. Never remove a policy, because signed
 * missions name the policy by which they are paid.
 */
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
export type CashRewardRatesVersion = (typeof CASH_REWARD_POLICIES)[number]['version'];

type Instant = number | Date | string | null | undefined;

// Matches times without a time zone, which count as UTC. Fractions of a second are dropped, since every policy begins at a whole
// second.
const withoutZone = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d)(?:\.\d+)?$/;

const instantMs = (instant: Instant): number =>
  typeof instant === 'string' ? parseServerTimeMs(instant.replace(withoutZone, '$1 $2')) : (instant?.valueOf() ?? Number.NaN);

/** Returns the policy that is in force at this time, or the first policy when the time can't be read. */
export const cashRewardPolicyAt = (instant: Instant): CashRewardRatesVersion => {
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

/** The category of the aircraft that can fly the contracts of each class. */
export const COMPETITIVE_CATEGORY = {
  TURBOPROP: 'Turboprop',
  MULTI_PISTON: 'Multi Piston',
  JET: 'Jet',
  AIRLINER: 'Airliner',
} as const satisfies Readonly<Record<ContractAircraftClass, AircraftCategory>>;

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

/**
 * Whether this version of the game contains the cash policy by which the mission is paid. If not, only the server can compute the
 * pay.
 */
export const canComputeRewardWithoutServer = ({ token, cashPolicyVersion, isCompetitive }: PricedMission): boolean =>
  isCompetitive || !token || CASH_REWARD_POLICIES.some(({ version }) => version === (cashPolicyVersion || 'legacy'));

/**
 * Returns the base reward. A signed mission keeps the cash policy under which it was signed. A contract pays the reward that was
 * fixed when the contract was claimed.
 */
export const resolveMissionBaseReward = (
  mission: PricedMission,
  calculatedFare: number,
  { now, category = mission.rewardCategory || resolveMissionAircraftCategory(mission) }: { now: ServerMs; category?: string },
): number => {
  if (mission.isCompetitive) return mission.competitiveBaseRewardOverride ?? mission.reward ?? calculatedFare;
  const version = mission.token ? mission.cashPolicyVersion : cashRewardPolicyAt(now);
  return applyCashRewardPolicy(calculatedFare, 'ordinary', category, version);
};
