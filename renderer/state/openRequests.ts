/** Whether a wish is still open: the game server hasn't said what became of it, perhaps since before this page was loaded. */
import { create } from 'zustand';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import type { RequestJournalEntry } from '../../rules/records/server/result.ts';

export interface OpenRequests {
  readonly requests: readonly RequestJournalEntry[];
}

export const useOpenRequests = create<OpenRequests>(() => ({ requests: [] }));

export const setOpenRequests = (requests: readonly RequestJournalEntry[]): void => useOpenRequests.setState({ requests });

/** `instanceId`: whom or what it is about. */
export const isWishOpen = ({ requests }: OpenRequests, call: ServerCallName, instanceId?: string | null): boolean =>
  requests.some(
    ({ endpoint, body }) => call === `POST ${endpoint}` && (instanceId === undefined || Object(body).instance_id === instanceId),
  );
