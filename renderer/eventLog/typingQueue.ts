/** Which entry of the log is written out next. One at a time, the oldest first. */
import type { EventLogEntry } from '../state/eventLogStore.ts';

/** Entries that the player has seen appear. Lasts as long as the page: nothing is typed twice. */
export const typedEntryIds = new Set<number>();

/** Found anew each time, so an entry that the store drops in the middle of a word holds up nobody. */
export const findTyping = (events: readonly EventLogEntry[]): EventLogEntry | undefined =>
  events.find(({ id }) => !typedEntryIds.has(id));
