/** Keeps each rise of the company's reputation to a better grade, until the player has confirmed it. */
import { create } from 'zustand';
import { getReputationGrade, type ReputationGrade } from '../../rules/company/reputation.ts';
import { usePlayerStore } from '../state/playerStore.ts';

interface ReputationRise {
  readonly from: ReputationGrade;
  readonly to: ReputationGrade;
}

/** The rises that the player hasn't confirmed yet, the oldest first. */
export const useReputationRises = create<{ readonly rises: readonly ReputationRise[] }>(() => ({ rises: [] }));

const ORDER: readonly ReputationGrade[] = ['C', 'B', 'A', 'S'];

/** Watches the company's reputation while the game is open. Returns the function that stops this. */
export const followReputation = (): (() => void) => {
  const currentGrade = () => getReputationGrade(usePlayerStore.getState().reputation);
  let from = currentGrade();
  return usePlayerStore.subscribe(() => {
    const to = currentGrade();
    const rise = { from, to };
    from = to;
    if (ORDER.indexOf(rise.to) > ORDER.indexOf(rise.from))
      useReputationRises.setState(({ rises }) => ({ rises: [...rises, rise] }));
  });
};

export const dismissReputationRiseNotice = (): void => useReputationRises.setState(({ rises }) => ({ rises: rises.slice(1) }));
