/**
 * Remembers, across a reload of the page, whether the page has to open the game or the title screen, and what the player was
 * about to do at the title screen. Each flag is removed when it is read.
 */

type EntryFlag = 'wl_new_game' | 'wl_continue' | 'wl_recovery';

/** Set while the player is in the game. If a newly loaded page finds this flag, the earlier page has crashed. */
const playingFlag = 'wl_playing';

const take = (flag: EntryFlag | typeof playingFlag): boolean => {
  try {
    const isSet = sessionStorage.getItem(flag) === '1';
    if (isSet) sessionStorage.removeItem(flag);
    return isSet;
  } catch {
    return false;
  }
};

export const startsInNewGame = take('wl_new_game');
const isContinued = take('wl_continue');
take('wl_recovery');
const wasPlaying = take(playingFlag);

export const startsInGame = startsInNewGame || isContinued || wasPlaying;

/**
 * Sets `playingFlag`, so that after a crash the page opens the game again, and not the title screen. Returns the function that
 * removes the flag.
 */
export const markGameRunning = (): (() => void) => {
  sessionStorage.setItem(playingFlag, '1');
  const end = () => sessionStorage.removeItem(playingFlag);
  window.addEventListener('pagehide', end);
  // With `npm run dev`, many edits reload the page. It then opens the game again.
  const stay = () => rememberHowGameIsEntered('wl_continue');
  import.meta.hot?.on('vite:beforeFullReload', stay);
  return () => {
    import.meta.hot?.off('vite:beforeFullReload', stay);
    end();
    window.removeEventListener('pagehide', end);
  };
};

export const rememberHowGameIsEntered = (flag: EntryFlag): void => sessionStorage.setItem(flag, '1');

const titleScreenActions = ['new-game', 'fly-now', 'name-company'] as const;
type TitleScreenAction = (typeof titleScreenActions)[number];
const actionKey = 'wl_wish';

/** Stores what the player was about to do, so that the title screen can go on with that after a reload of the page. */
export const rememberTitleScreenAction = (action: TitleScreenAction): void => sessionStorage.setItem(actionKey, action);

export const readAndClearTitleScreenAction = (): TitleScreenAction | undefined => {
  const stored = sessionStorage.getItem(actionKey);
  sessionStorage.removeItem(actionKey);
  return titleScreenActions.find((action) => action === stored);
};
