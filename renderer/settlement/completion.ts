/** What a flight has brought, until the player has seen it. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { createOfMission } from '../state/ofMission.ts';
import type { FlownFlight } from './flownFlight.ts';

export interface CompleteInfo {
  readonly flight: FlownFlight;
  /** Null for a check ride, which nobody pays. */
  readonly settlement: ServerSettlement | null;
  readonly flightMin: number;
  readonly droppedDefs: readonly ItemDefinition[];
  readonly specialCurrencyGained: number;
  /** The rating that a check ride has brought. */
  readonly acquiredRatingIndex: number | null;
}

interface Completion {
  /** "COMING": the flight is paid, and its books are still being kept. Null: there is none. */
  readonly result: CompleteInfo | 'COMING' | null;
}

export const useCompletion = createOfMission<Completion>(() => ({ result: null }));

/** Whatever else there is to celebrate waits until the player has seen it. */
export const hasResult = ({ result }: Completion): boolean => result !== null;

/** Nothing is shown of a mission that has left the store meanwhile. */
const tell = ({ id }: ActiveMission, result: Completion['result']): void => {
  if (useMissionStore.getState().activeMission?.id === id) useCompletion.setState({ result });
};

export const announceCompletion = (mission: ActiveMission): void => tell(mission, 'COMING');

export const showCompletion = (info: CompleteInfo): void => {
  window.v1API.diagMark('completeModalShown');
  tell(info.flight.mission, info);
};
