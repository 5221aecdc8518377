import { create } from 'zustand';

export interface LostClaim {
  /** Whether the server may hold a contract for the company that this page doesn't know of: "none" once it has said. */
  readonly state: 'possible' | 'asked' | 'none';
}

/** At the start nobody knows. */
export const useLostClaim = create<LostClaim>(() => ({ state: 'possible' }));

export const lookForLostClaim = (): void => useLostClaim.setState({ state: 'possible' });
