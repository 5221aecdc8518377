import { create } from 'zustand';

export interface UnansweredContractClaim {
  /**
   * Whether the company might have claimed a contract that the page doesn't know about. "possible": the page still has to ask the
   * server. "asked": the page is asking. "none": the server has answered, and no such contract is left.
   */
  readonly state: 'possible' | 'asked' | 'none';
}

/** Begins as "possible", because the server's answer to a claim might have been lost before the program was started. */
export const useUnansweredContractClaim = create<UnansweredContractClaim>(() => ({ state: 'possible' }));

/** Makes the page ask the server which contract the company has claimed. */
export const checkForUnansweredContractClaim = (): void => useUnansweredContractClaim.setState({ state: 'possible' });
