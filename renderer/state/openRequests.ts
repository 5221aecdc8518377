/** Whether a wish is still open: the game server hasn't said what became of it, perhaps since before this page was loaded. */
import { create } from 'zustand';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import type { RequestJournalEntry } from '../../rules/records/server/result.ts';

export interface OpenRequests {
  readonly requests: readonly RequestJournalEntry[];
}

export const useOpenRequests = create<OpenRequests>(() => ({ requests: [] }));

export const setOpenRequests = (requests: readonly RequestJournalEntry[]): void => useOpenRequests.setState({ requests });

/** `about`: the server's id of whom or what it names. Null: the server doesn't know that yet. */
export const isWishOpen = ({ requests }: OpenRequests, call: ServerCallName, about?: string | null): boolean => {
  const isAbout = (body: unknown) => about === undefined || (about !== null && Object.values(Object(body)).includes(about));
  return requests.some(({ endpoint, body }) => call === `POST ${endpoint}` && isAbout(body));
};
