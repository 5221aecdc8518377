/** Tells which wishes the game server hasn't answered yet, including those from before this page loaded. */
import { create } from 'zustand';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import type { ServerCallName } from '../../rules/records/server/calls.ts';

export interface OpenRequests {
  readonly requests: readonly RequestJournalEntry[];
}

export const useOpenRequests = create<OpenRequests>(() => ({ requests: [] }));

export const setOpenRequests = (requests: readonly RequestJournalEntry[]): void => useOpenRequests.setState({ requests });

/**
 * Whether the server still has to answer a wish of this kind. `about` is the server's id of the aircraft, employee or type that
 * the wish is about. It is null when the server hasn't assigned an id yet, and then no wish can be open. Without `about`, a wish
 * about anything counts.
 */
export const isWishOpen = ({ requests }: OpenRequests, call: ServerCallName, about?: string | null): boolean => {
  const isAbout = (body: unknown) => about === undefined || (about !== null && Object.values(Object(body)).includes(about));
  return requests.some(({ endpoint, body }) => call === `POST ${endpoint}` && isAbout(body));
};
