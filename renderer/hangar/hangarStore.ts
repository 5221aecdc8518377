/** How the player looks at his fleet, and what he has opened. Each visit of the hangar begins anew. */
import { create } from 'zustand';
import type { SortDirection, SortMode } from '../../rules/fleet/aircraftOrder.ts';
import { t } from '../texts/texts.ts';

/** Parked where the player is, at the hub, in the air; the player's own, and all. */
export type HangarView = 'local' | 'hub' | 'onair' | 'mine' | 'all';

/** What the player is asked about: once it has changed, the question is over. */
export interface HubMove {
  readonly aircraftId: number;
  readonly fromIcao: string;
  readonly hubIcao: string;
  /** That its crew flies. */
  readonly missionId: number | null;
}

export type HangarDialog =
  | { readonly kind: 'maintenance' | 'ferry'; readonly aircraftId: number }
  | ({ readonly kind: 'hub move' } & HubMove)
  /** `dueAt`: of the lease that the player was asked about. */
  | { readonly kind: 'lease'; readonly aircraftId: number; readonly dueAt: string; readonly forDispatch: boolean }
  | { readonly kind: 'no maintenance needed' };

interface Toast {
  readonly text: string;
  readonly icon: string;
}

interface HangarState {
  readonly view: HangarView;
  readonly sortMode: SortMode;
  readonly sortDir: SortDirection;
  /** Whose details show. Dialogs lie over them. */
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
export const showView = (view: HangarView): void => useHangar.setState({ view });
export const openHangarDialog = (dialog: HangarDialog): void => useHangar.setState({ dialog });
export const closeHangarDialog = (): void => useHangar.setState({ dialog: null });
export const showDetails = (selectedAcId: number | null): void => useHangar.setState({ selectedAcId });

/** The same order again turns round. */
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

/** The main process sends it again until there is an answer. */
export const tellOfQueue = (): true => {
  showToast(t('hgr_request_queued'), '⏳');
  return true;
};
