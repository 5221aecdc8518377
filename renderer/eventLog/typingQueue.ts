/** Decides which entry of the log appears next, word by word: the oldest one that hasn't appeared yet. */
import type { EventLogEntry } from '../state/eventLogStore.ts';

/** The entries that have appeared completely. They are kept until the page is loaded again, so that none appears twice. */
export const typedEntryIds = new Set<number>();

/**
 * Returns the entry that is appearing, or appears next. The list is searched each time, because the store can drop an entry
 * before all its words have appeared.
 */
export const findNextEntryToAppear = (events: readonly EventLogEntry[]): EventLogEntry | undefined =>
  events.find(({ id }) => !typedEntryIds.has(id));
