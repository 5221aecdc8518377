/** Keeps the event log, which tells the player what happens in the company. A reload of the page empties the log. */
import { create } from 'zustand';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import type { TextKey } from '../texts/texts.ts';

export const EVENT_LOG_CATEGORY_COLOR = {
  system: '#9fb0c4',
  staff: '#6ee7a0',
  /** The colour for ferries, deliveries and moves to another hub. */
  ferry: '#7ab8f5',
  aimission: '#f5c518',
  finance: '#e67e22',
  alert: '#e74c3c',
  maintenance: '#9b59b6',
} as const;
export type EventLogCategory = keyof typeof EVENT_LOG_CATEGORY_COLOR;

export const STAFF_TEAM_LOCALE_KEY: Readonly<Record<EmployeeRole, TextKey>> = {
  PILOT: 'evlog_team_pilot',
  MECHANIC: 'evlog_team_mechanic',
  HR: 'evlog_team_hr',
  DISPATCHER: 'evlog_team_dispatcher',
};

/** The part of a message between these two characters is highlighted. */
export const EVLOG_HIGHLIGHT_START = '\u0001';
export const EVLOG_HIGHLIGHT_END = '\u0002';

export const MAX_EVENT_LOG_ENTRIES = 40;

export interface EventLogEntry {
  readonly id: number;
  /** Milliseconds since the epoch. */
  readonly timestamp: number;
  readonly category: EventLogCategory;
  /** The text, in the language that was set when the event happened. */
  readonly message: string;
}

interface EventLogStore {
  /** Oldest first. */
  readonly events: readonly EventLogEntry[];
  /** All keys that were passed to `markNotifiedOnce`. The set is changed in place, because no component shows it. */
  readonly notifiedKeys: Set<string>;
  addEvent(category: EventLogCategory, message: string): void;
  /** Returns true only for the first call with this key, so that the caller reports an event only once. */
  markNotifiedOnce(key: string): boolean;
}

export const useEventLogStore = create<EventLogStore>()((set, get) => ({
  events: [],
  notifiedKeys: new Set(),
  addEvent: (category, message) =>
    set(({ events }) => {
      const id = (events.at(-1)?.id ?? 0) + 1;
      return { events: [...events, { id, timestamp: Date.now(), category, message }].slice(-MAX_EVENT_LOG_ENTRIES) };
    }),
  markNotifiedOnce: (key) => {
    const { notifiedKeys } = get();
    const isNew = !notifiedKeys.has(key);
    notifiedKeys.add(key);
    return isNew;
  },
}));
