/**
 * Makes the unique keys of the ledger's entries. The page and the main process make the same key for a payment, so that it is
 * stored only once, however often it is reported.
 */
export const ledgerEntryKeyBuilders = {
  /** For a payment to which the server has given an id. */
  transaction: (id: string): string => `txn:${id}`,
  /** For the pay of a hired crew's mission. */
  crewFlight: (sessionId: string): string => `ai:${sessionId}`,
  /** For a flight of the player, if the server's id for the payment isn't known. */
  offer: (offerId: string): string => `offer:${offerId}`,
  /** For a payment without an id of its own: the id of the request that caused it. */
  request: (id: string): string => `request:${id}`,
} as const;
