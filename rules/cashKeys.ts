/**
 * What a movement of money is called in the ledger. Page and main process book it under the same key, so that it stands
 * there once, however often and by whom it is told.
 */
export const cashKeys = {
  /** Where the server names the movement itself. */
  transaction: (id: string): string => `txn:${id}`,
  /** The pay of a hired crew. */
  crewFlight: (sessionId: string): string => `ai:${sessionId}`,
  /** A flight that was settled without its answer. */
  offer: (offerId: string): string => `offer:${offerId}`,
  /** Where nothing but the request names it. */
  request: (id: string): string => `request:${id}`,
} as const;
