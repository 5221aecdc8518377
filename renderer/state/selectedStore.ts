import type { StoreApi } from 'zustand';

/** A store that changes with each sample of a flight: whoever renders it says what he reads, and renders only with that. */
export interface SelectedStore<State> extends StoreApi<State> {
  <Selected>(select: (state: State) => Selected): Selected;
}
