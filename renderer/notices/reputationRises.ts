/** Rises of the company's reputation into a better grade, each told once. */
import { create } from 'zustand';
import { getReputationGrade, type ReputationGrade } from '../../rules/company/reputation.ts';
import { usePlayerStore } from '../state/playerStore.ts';

interface ReputationRise {
  readonly from: ReputationGrade;
  readonly to: ReputationGrade;
}

/** Oldest first. */
export const useReputationRises = create<{ readonly rises: readonly ReputationRise[] }>(() => ({ rises: [] }));

const ORDER: readonly ReputationGrade[] = ['C', 'B', 'A', 'S'];

/** While the game runs. */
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

export const confirmReputationRise = (): void => useReputationRises.setState(({ rises }) => ({ rises: rises.slice(1) }));
