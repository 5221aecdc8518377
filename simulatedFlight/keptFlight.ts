/**
 * The flight goes on while its backend is away, as in a simulator of its own: a backend that starts again takes it up
 * where it would be by then.
 */
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Reference } from '../reference/reference.ts';
import { MAX_FLIGHT_RECONNECT_MS } from '../rules/flight/flightValidation.ts';
import { prepareFlight } from './requests.ts';
import { flyOn, type Session } from './simulator.ts';

const fileIn = (folder: string): string => path.join(folder, 'wingloom.flight');

/** Null: there is none any more. False once nothing is left to be done for it. */
export const keepFlight = (session: Session | null, folder: string): boolean => {
  const file = fileIn(folder);
  try {
    if (!session) {
      rmSync(file, { force: true });
      return false;
    }
    const { request, id, state, simRate, paused, slewing, crash } = session;
    // In one go: the backend may be killed at any moment.
    writeFileSync(`${file}.new`, JSON.stringify({ at: Date.now(), request, id, state, simRate, paused, slewing, crash }));
    renameSync(`${file}.new`, file);
  } catch {
    // The flight itself goes on. It only ends with this backend then.
  }
  return true;
};

export const readKeptFlight = (reference: Reference, folder: string): Session | null => {
  try {
    const { at, request, ...progress } = JSON.parse(readFileSync(fileIn(folder), 'utf8'));
    const awayMs = Math.max(0, Date.now() - at);
    // Later the game takes up no flight either.
    if (awayMs >= MAX_FLIGHT_RECONNECT_MS) return null;
    return flyOn({ ...prepareFlight(reference, request), ...progress }, awayMs / 1000);
  } catch {
    // None was kept, or an earlier version kept it in another form.
    return null;
  }
};
