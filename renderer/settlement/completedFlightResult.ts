/** Holds the result of a flight until the player has seen it. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { createOfMission } from '../state/ofMission.ts';
import type { FlownFlight } from './flownFlight.ts';

export interface CompleteInfo {
  readonly flight: FlownFlight;
  /** Null for a check ride, which brings no pay. */
  readonly settlement: ServerSettlement | null;
  readonly flightMin: number;
  readonly droppedDefs: readonly ItemDefinition[];
  readonly specialCurrencyGained: number;
  /** The rating that a check ride has brought. Null for any other flight. */
  readonly acquiredRatingIndex: number | null;
}

interface Completion {
  /** "COMING" when the flight is paid, but its records are still being written. Null when there is no result. */
  readonly result: CompleteInfo | 'COMING' | null;
}

export const useFlightResult = createOfMission<Completion>(() => ({ result: null }));

/**
 * Whether there is a result that the player hasn't closed yet. Until it is closed, other messages wait, such as the one about a
 * new level.
 */
export const hasFlightResult = ({ result }: Completion): boolean => result !== null;

/** Stores the result, unless its mission has left the store meanwhile. */
const tell = ({ id }: ActiveMission, result: Completion['result']): void => {
  if (useMissionStore.getState().activeMission?.id === id) useFlightResult.setState({ result });
};

export const announceFlightResult = (mission: ActiveMission): void => tell(mission, 'COMING');

export const showFlightResult = (info: CompleteInfo): void => {
  window.v1API.diagMark('completeModalShown');
  tell(info.flight.mission, info);
};
