/** When a new level is celebrated: once, and after the flight that brought it has been seen. */
import { create } from 'zustand';
import { endAll } from '../endAll.ts';
import { hasResult, useCompletion } from '../settlement/completion.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { readSaveForNewStore } from '../state/saveAccess.ts';
import { tell } from '../state/windowEvents.ts';

export interface LevelRise {
  readonly fromLevel: number;
  readonly level: number;
}

export const useLevelUp = create<{ readonly shown: LevelRise | null }>(() => ({ shown: null }));

const { level: savedLevel, levelUpModalLevel: celebratedLevel } = usePlayerStore.getState();
/**
 * What was reached before has been celebrated, or is long past; what the server's first answer brings is news. Unless
 * the whole company comes with it, to a page that began without a save.
 */
let highest = readSaveForNewStore()?.user ? Math.max(savedLevel, celebratedLevel) : null;

/** While the game runs. */
export const followLevels = (): (() => void) => {
  let waiting: LevelRise | null = null;
  highest ??= usePlayerStore.getState().level;

  const follow = (): void => {
    const { level, levelUpModalLevel, markLevelUpModalShown } = usePlayerStore.getState();
    const fromLevel = Math.max(highest ?? level, levelUpModalLevel);
    if (level > fromLevel) {
      highest = level;
      waiting = { fromLevel: waiting?.fromLevel ?? fromLevel, level };
    }
    if (!waiting || hasResult(useCompletion.getState())) return;
    const { shown } = useLevelUp.getState();
    useLevelUp.setState({ shown: { fromLevel: shown?.fromLevel ?? waiting.fromLevel, level: waiting.level } });
    waiting = null;
    markLevelUpModalShown(level);
    playSfx('/sounds/levelup/user_level_up.mp3');
  };
  follow();
  return endAll([usePlayerStore.subscribe(follow), useCompletion.subscribe(follow)]);
};

export const closeLevelUp = (): void => {
  useLevelUp.setState({ shown: null });
  // Whatever waited for a free view goes on.
  tell('wl:overlay-closed');
};
