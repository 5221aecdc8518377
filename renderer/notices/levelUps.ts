/** Celebrates each new level once, after the player has seen the result of the flight that brought it. */
import { create } from 'zustand';
import { combineCleanups } from '../combineCleanups.ts';
import { hasFlightResult, useFlightResult } from '../settlement/completedFlightResult.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { readSaveAtPageLoad } from '../state/readAndWriteSave.ts';

export interface LevelRise {
  readonly fromLevel: number;
  readonly level: number;
}

export const useLevelUp = create<{ readonly shown: LevelRise | null }>(() => ({ shown: null }));

const { level: savedLevel, levelUpModalLevel: celebratedLevel } = usePlayerStore.getState();
/**
 * Only levels above this one are celebrated. If the page has loaded without a save, this is null until the game opens. Then the
 * player's current level takes its place.
 */
let highest = readSaveAtPageLoad()?.user ? Math.max(savedLevel, celebratedLevel) : null;

/** Watches the player's level while the game is open. Returns the function that stops this. */
export const followPlayerLevel = (): (() => void) => {
  let waiting: LevelRise | null = null;
  highest ??= usePlayerStore.getState().level;

  const follow = (): void => {
    const { level, levelUpModalLevel, markLevelUpModalShown } = usePlayerStore.getState();
    const fromLevel = Math.max(highest ?? level, levelUpModalLevel);
    if (level > fromLevel) {
      highest = level;
      waiting = { fromLevel: waiting?.fromLevel ?? fromLevel, level };
    }
    if (!waiting || hasFlightResult(useFlightResult.getState())) return;
    const { shown } = useLevelUp.getState();
    useLevelUp.setState({ shown: { fromLevel: shown?.fromLevel ?? waiting.fromLevel, level: waiting.level } });
    waiting = null;
    markLevelUpModalShown(level);
    playSfx('/sounds/levelup/user_level_up.mp3');
  };
  follow();
  return combineCleanups([usePlayerStore.subscribe(follow), useFlightResult.subscribe(follow)]);
};

export const closeLevelUp = (): void => {
  useLevelUp.setState({ shown: null });
  // Announces that the dialog has closed. At present, no part of the page listens to this event.
  sendEventWithinPage('wl:overlay-closed');
};
