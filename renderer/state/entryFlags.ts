/** The game is entered by a reload. These marks outlive it, and are gone once the page has read them. */

type EntryFlag = 'wl_new_game' | 'wl_continue' | 'wl_recovery';

/** Stands while the game is played. Only a page that crashes leaves it behind. */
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

export const isNewGame = take('wl_new_game');
const isContinued = take('wl_continue');
take('wl_recovery');
const wasPlaying = take(playingFlag);

export const entersGame = isNewGame || isContinued || wasPlaying;

/** Should the page crash, the player goes on in the game and not at the title. The returned function ends that. */
export const markPlaying = (): (() => void) => {
  sessionStorage.setItem(playingFlag, '1');
  const end = () => sessionStorage.removeItem(playingFlag);
  window.addEventListener('pagehide', end);
  return () => {
    end();
    window.removeEventListener('pagehide', end);
  };
};

export const setEntryFlag = (flag: EntryFlag): void => sessionStorage.setItem(flag, '1');

const wishes = ['new-game', 'fly-now', 'name-company'] as const;
type Wish = (typeof wishes)[number];
const wishKey = 'wl_wish';

/** A save that is replaced or emptied needs a new page. The player then goes on where he was. */
export const rememberWish = (wish: Wish): void => sessionStorage.setItem(wishKey, wish);

export const takeWish = (): Wish | undefined => {
  const stored = sessionStorage.getItem(wishKey);
  sessionStorage.removeItem(wishKey);
  return wishes.find((wish) => wish === stored);
};
