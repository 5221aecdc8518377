/** Under which rules and inputs a list of offers was made, and how the save keeps such a list. */
import type { MissionCandidate, MissionGenerationContext } from '../records/mission.ts';
import { GENERAL_MISSION_POLICY_KEY } from './generalMissionPolicy.ts';
import { MISSION_LOAD_FACTOR_POLICY_KEY } from './loadFactor.ts';

const MISSION_DESTINATION_POLICY_KEY = `single-arr-hub-v1|msfs-20261104|range-search-v1|positive-capacity-v1|${GENERAL_MISSION_POLICY_KEY}`;

interface DispatcherInputs {
  readonly hubIcaos: readonly string[];
  /** Extra offers of the best dispatcher, wherever the player is. */
  readonly slotBonus: number;
  /** Whether the dispatcher serves the current airport. */
  readonly isEffective: boolean;
  /** 0 when the dispatcher doesn't. */
  readonly loadFactorFloor: number;
}

export const missionDispatcherKey = ({ hubIcaos, slotBonus, isEffective, loadFactorFloor }: DispatcherInputs): string =>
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

const isGenerationContext = (value: unknown): value is MissionGenerationContext =>
  typeof value === 'object' &&
  value !== null &&
  'dispatcherKey' in value &&
  typeof value.dispatcherKey === 'string' &&
  'assignedAircraftId' in value &&
  (value.assignedAircraftId === null || typeof value.assignedAircraftId === 'number');

export const isMissionCacheContextCurrent = (
  cached: MissionGenerationContext | null | undefined,
  current: MissionGenerationContext,
): boolean => (cached ? missionGenerationContextKey(cached) === missionGenerationContextKey(current) : false);

interface StoredMissions {
  readonly missions: readonly MissionCandidate[];
  /** Null for lists of old saves: they are never current. */
  readonly generationContext: MissionGenerationContext | null;
}

/** Reads `mission_json` of the save. Throws when it holds no list. */
export const parseStoredAirportMissionCache = (rawJson: string): StoredMissions => {
  const stored: unknown = JSON.parse(rawJson);
  if (Array.isArray(stored)) return { missions: stored, generationContext: null };
  if (typeof stored !== 'object' || stored === null) throw new Error('Invalid airport mission cache');
  const missions = 'missions' in stored ? stored.missions : undefined;
  if (!Array.isArray(missions)) throw new Error('Invalid airport mission cache missions');
  const context = 'generationContext' in stored ? stored.generationContext : null;
  return { missions, generationContext: isGenerationContext(context) ? context : null };
};
