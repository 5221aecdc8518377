/** What a flight has brought, while its dialog shows. */
import { create } from 'zustand';
import type { ItemDefinition } from '../../../rules/records/items.ts';
import type { ServerSettlement } from '../../../rules/records/missionProgress.ts';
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

export const useCompletion = create<{ readonly info: CompleteInfo | null }>(() => ({ info: null }));

export const showCompletion = (info: CompleteInfo): void => {
  window.v1API.diagMark('completeModalShown');
  useCompletion.setState({ info });
};
