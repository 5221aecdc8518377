import { useEffect, useReducer } from 'react';
import { onWindowVisibilityOrFocusChange } from '../attention.ts';
import { useAuthorityStore } from '../state/serverAndSimulatorStatus.ts';
import {
  nextRewardEventBoundary,
  type RewardEventBadges,
  rewardEventBadges,
  rewardEventNow,
} from './temporaryRewardMultipliers.ts';

const LONGEST_TIMER = 2 ** 31 - 1;

/** Returns the badges for the events that are running now. The badges change by themselves when an event begins or ends. */
export const useRewardEventBadges = (): RewardEventBadges => {
  const display = useAuthorityStore(({ status }) => (status.phase === 'READY' ? (status.rewardEvents ?? null) : null));
  const [looks, lookAgain] = useReducer((times: number) => times + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever `looks` changes, a timer for the next event must begin
  useEffect(() => {
    if (!display) return;
    const now = rewardEventNow(display);
    const boundary = nextRewardEventBoundary(display, now);
    if (boundary === null) return;
    const timer = setTimeout(lookAgain, Math.min(LONGEST_TIMER, Math.max(1, boundary - now)));
    return () => clearTimeout(timer);
  }, [display, looks]);

  // The timer stands still while the computer sleeps, so the events are checked again when the player returns to the window.
  useEffect(() => onWindowVisibilityOrFocusChange(lookAgain), []);
  return rewardEventBadges(display, display ? rewardEventNow(display) : 0);
};
