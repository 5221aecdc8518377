/** Where the player is on the title screen, and what it is asking or waiting for. */
import { create } from 'zustand';
import type { SaveSummary } from '../../../bridge/saves.ts';
import type { TextKey } from '../../texts/texts.ts';

export type SavedGame = Extract<SaveSummary, { isEmpty: false }>;

/** Only one of them is open at a time. */
export type TitleDialog =
  | { readonly kind: 'settings' | 'no-save' | 'consent' | 'checking' | 'error' }
  | { readonly kind: 'overwrite'; readonly game: SavedGame }
  | { readonly kind: 'server-game'; readonly companyName: string | null; readonly updatedAt: string | null }
  /** The player types the name of the company that will be gone. */
  | { readonly kind: 'typed-confirmation'; readonly companyName: string; readonly before: TitleDialog }
  | { readonly kind: 'names'; readonly company: string; readonly player: string };

interface Title {
  readonly phase: 'menu' | 'name' | 'hub';
  readonly dialog: TitleDialog | null;
  readonly isBusy: boolean;
  readonly error: TextKey | null;
  /** A reload into the game is coming. */
  readonly isLeaving: boolean;
  readonly companyName: string;
  readonly playerName: string;
}

export const useTitle = create<Title>(() => ({
  phase: 'menu',
  dialog: null,
  isBusy: false,
  error: null,
  isLeaving: false,
  companyName: '',
  playerName: '',
}));

export const showTitle = useTitle.setState;
export const closeDialog = (): void => showTitle({ dialog: null, error: null });
/** The screen is gone. What is answered from now on finds nothing that it could go on with. */
export const forgetTitle = (): void => showTitle(useTitle.getInitialState());

/** A company that was never named is called so. */
export const unnamedCompany = 'My Airline';
