import type { StoreApi } from 'zustand';

/**
 * A store that changes with each sample of a flight. Components have to select the parts that they use, and are rendered again
 * only when those parts change.
 */
export interface StoreWithRequiredSelector<State> extends StoreApi<State> {
  <Selected>(select: (state: State) => Selected): Selected;
}
