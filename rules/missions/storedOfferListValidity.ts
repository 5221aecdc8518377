/** Identifies the rules and inputs with which a list of offers was made, and reads such lists from the save. */
import type { MissionCandidate, MissionGenerationContext } from '../records/mission.ts';
import { storedOfferShape } from '../records/missionShapes.ts';
import {
  anyObject,
  fits,
  fittingEntries,
  fittingOrNull,
  list,
  nullOr,
  number,
  shapeWithFields,
  text,
  withDefault,
} from '../valueShapes.ts';
import { MISSION_LOAD_FACTOR_POLICY_KEY } from './loadFactorWithMinimumFromDispatcher.ts';
import { GENERAL_MISSION_POLICY_KEY } from './missionDistanceRulesByAircraft.ts';

const MISSION_DESTINATION_POLICY_KEY = `single-arr-hub-v1|msfs-20261104|range-search-v1|positive-capacity-v1|${GENERAL_MISSION_POLICY_KEY}`;

interface DispatcherInputs {
  readonly hubIcaos: readonly string[];
  /** How many offers the company's best dispatcher adds to the board of any airport. */
  readonly slotBonus: number;
  /** Whether the dispatcher serves the current airport. */
  readonly isEffective: boolean;
  /** The lowest load factor that the dispatcher guarantees at this airport, or 0 without a guarantee. */
  readonly loadFactorFloor: number;
}

/** Returns a key that also changes with the company's hubs, and with the rules by which offers are made. */
export const buildDispatcherKey = ({ hubIcaos, slotBonus, isEffective, loadFactorFloor }: DispatcherInputs): string =>
  [
    MISSION_DESTINATION_POLICY_KEY,
    MISSION_LOAD_FACTOR_POLICY_KEY,
    hubIcaos.join(','),
    slotBonus,
    isEffective,
    loadFactorFloor,
  ].join('|');

export const missionGenerationContextKey = ({ dispatcherKey, assignedAircraftId }: MissionGenerationContext): string =>
  `${dispatcherKey}\0${assignedAircraftId}`;

const generationContext = shapeWithFields<MissionGenerationContext>({ dispatcherKey: text, assignedAircraftId: nullOr(number) });

export const isMissionCacheContextCurrent = (
  cached: MissionGenerationContext | null | undefined,
  current: MissionGenerationContext,
): boolean => (cached ? missionGenerationContextKey(cached) === missionGenerationContextKey(current) : false);

interface StoredMissions {
  readonly missions: readonly MissionCandidate[];
  /** Null for lists from old saves, which always count as outdated. */
  readonly generationContext: MissionGenerationContext | null;
}

const storedCandidates = fittingEntries(storedOfferShape);
const storedMissions = shapeWithFields<StoredMissions>({
  missions: storedCandidates,
  generationContext: withDefault(generationContext, null),
});

/** Reads a stored list of offers from `mission_json`. Throws when there is no list. */
export const parseStoredAirportMissionCache = (rawJson: string): StoredMissions => {
  const stored: unknown = JSON.parse(rawJson);
  if (fits(list, stored)) return { missions: fittingOrNull(storedCandidates, stored) ?? [], generationContext: null };
  if (!fits(anyObject, stored)) throw new Error('Invalid airport mission cache');
  const cached = Array.isArray(stored.missions) ? fittingOrNull(storedMissions, stored) : null;
  if (!cached) throw new Error('Invalid airport mission cache missions');
  return cached;
};
