/** Holds which part of the title screen is shown, and what it is asking or waiting for. */
import { create } from 'zustand';
import type { SaveSummary } from '../../../bridge/saves.ts';
import type { TextKey } from '../../texts/texts.ts';

export type SavedGame = Extract<SaveSummary, { isEmpty: false }>;

/** The dialogs of the title screen, of which only one is open at a time. */
export type TitleDialog =
  | { readonly kind: 'settings' | 'no-save' | 'consent' | 'checking' | 'error' }
  | { readonly kind: 'overwrite'; readonly game: SavedGame }
  | { readonly kind: 'server-game'; readonly companyName: string | null; readonly updatedAt: string | null }
  /** The player has to type the name of the company that will be deleted. */
  | { readonly kind: 'typed-confirmation'; readonly companyName: string; readonly before: TitleDialog }
  | { readonly kind: 'names'; readonly company: string; readonly player: string };

interface Title {
  readonly phase: 'menu' | 'name' | 'hub';
  readonly dialog: TitleDialog | null;
  readonly isBusy: boolean;
  readonly error: TextKey | null;
  /** Whether the title is fading out before the page is reloaded into the game. */
  readonly isLeaving: boolean;
  readonly companyName: string;
  readonly playerName: string;
}

export const useTitleScreenStore = create<Title>(() => ({
  phase: 'menu',
  dialog: null,
  isBusy: false,
  error: null,
  isLeaving: false,
  companyName: '',
  playerName: '',
}));

export const setTitleScreenState = useTitleScreenStore.setState;
export const closeDialog = (): void => setTitleScreenState({ dialog: null, error: null });
/** Resets the title screen when it closes, so that a late answer no longer finds the dialog that was waiting for it. */
export const resetTitleScreen = (): void => setTitleScreenState(useTitleScreenStore.getInitialState());

/** The name that is shown for a company without one. */
export const defaultCompanyName = 'My Airline';
