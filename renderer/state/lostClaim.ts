import { create } from 'zustand';

/** The server may hold a contract for the company that this page doesn't know of. At the start nobody knows. */
export const useLostClaim = create<{ readonly isPossible: boolean }>(() => ({ isPossible: true }));

export const lookForLostClaim = (): void => useLostClaim.setState({ isPossible: true });
