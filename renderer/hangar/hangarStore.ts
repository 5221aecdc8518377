/** Holds which aircraft the hangar shows, in which order, and what is open. All of that is reset with each visit. */
import { create } from 'zustand';
import type { SortDirection, SortMode } from '../../rules/fleet/aircraftSorting.ts';
import { t } from '../texts/texts.ts';

/** Which aircraft the hangar lists: at the player's airport, at the hub, in the air, the one that the player flies, or all. */
export type FleetFilter = 'local' | 'hub' | 'onair' | 'mine' | 'all';

/** A move to the hub that the player is asked to confirm. The dialog closes when one of these values has changed. */
export interface AircraftMoveToHub {
  readonly aircraftId: number;
  readonly fromIcao: string;
  readonly hubIcao: string;
  /** The mission that the aircraft's crew flies. */
  readonly missionId: number | null;
}

export type HangarDialog =
  | { readonly kind: 'maintenance' | 'ferry'; readonly aircraftId: number }
  | ({ readonly kind: 'hub move' } & AircraftMoveToHub)
  /** `dueAt` is the end of the lease that the player is asked to renew. */
  | { readonly kind: 'lease'; readonly aircraftId: number; readonly dueAt: string; readonly forDispatch: boolean }
  | { readonly kind: 'no maintenance needed' };

interface Toast {
  readonly text: string;
  readonly icon: string;
}

interface HangarState {
  readonly view: FleetFilter;
  readonly sortMode: SortMode;
  readonly sortDir: SortDirection;
  /** The aircraft whose details are open. Dialogs appear on top of these details. */
  readonly selectedAcId: number | null;
  readonly dialog: HangarDialog | null;
  readonly toast: Toast | null;
}

const start: HangarState = {
  view: 'all',
  sortMode: 'name',
  sortDir: 'asc',
  selectedAcId: null,
  dialog: null,
  toast: null,
};

export const useHangar = create<HangarState>(() => start);

export const resetHangar = (): void => useHangar.setState(start);
export const setFleetFilter = (view: FleetFilter): void => useHangar.setState({ view });
export const openHangarDialog = (dialog: HangarDialog): void => useHangar.setState({ dialog });
export const closeHangarDialog = (): void => useHangar.setState({ dialog: null });
export const showAircraftDetails = (selectedAcId: number | null): void => useHangar.setState({ selectedAcId });

/** Choosing the same order again reverses it. */
export const sortBy = (mode: SortMode): void =>
  useHangar.setState(({ sortMode, sortDir }) => ({
    sortMode: mode,
    sortDir: mode === sortMode && sortDir === 'asc' ? 'desc' : 'asc',
  }));

const TOAST_MS = 3500;

export const showToast = (text: string, icon: string): void => {
  const toast = { text, icon };
  useHangar.setState({ toast });
  setTimeout(() => useHangar.setState((hangar) => (hangar.toast === toast ? { toast: null } : hangar)), TOAST_MS);
};

/** Tells the player that the main process will repeat the request until there is an answer. */
export const showRequestQueued = (): true => {
  showToast(t('hgr_request_queued'), '⏳');
  return true;
};
