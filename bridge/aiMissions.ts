/** The local rows of autonomous missions and their flight history. */
import { anything, number, record } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const aiMissionsAPI = {
  getFlightHistory: request('ai:get-flight-history', takes<[aircraftLocalId: unknown]>(anything), answers<Row[]>()),
  getActive: request('ai:get-active', none, answers<Row[]>()),
  getDone: request('ai:get-done', none, answers<Row[]>()),
  upsert: request('ai:upsert', takes<[payload: Row]>(record), answers<number | null>()),
  finalizeDispatch: request(
    'ai:finalize-dispatch',
    takes<[payload: unknown, sessionId: unknown]>(anything, anything),
    answers<number | null>(),
  ),
  complete: request('ai:complete', takes<[payload: unknown]>(anything), answers<Row | null>()),
  delete: request('ai:delete', takes<[id: number]>(number), answers<void>()),
  cancelPilot: request('ai:cancel-pilot', takes<[pilot_hired_id: number]>(number), answers<void>()),
  resetAll: request('ai:reset-all', none, answers<void>()),
} as const;
