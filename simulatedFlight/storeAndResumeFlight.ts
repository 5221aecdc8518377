/**
 * Stores the flight, so that it goes on while its backend is closed. A new backend resumes it where the aircraft would be by
 * then.
 */
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { MAX_FLIGHT_RECONNECT_MS } from '../rules/flight/resumableFlightValidation.ts';
import { createSimulatedFlight } from './requestsForSimulatedFlight.ts';
import { advanceFlightUnlessStopped, type FlightInProgress } from './simulator.ts';

const fileIn = (folder: string): string => path.join(folder, 'wingloom.flight');

/** Stores the flight, or deletes the stored one if `flight` is null. Returns false when nothing is left to store. */
export const storeFlight = (flight: FlightInProgress | null, folder: string): boolean => {
  const file = fileIn(folder);
  try {
    if (!flight) {
      rmSync(file, { force: true });
      return false;
    }
    const { request, id, state, simRate, paused, slewing, crash } = flight;
    // The file is replaced in one step, because the backend might be killed at any moment.
    writeFileSync(`${file}.new`, JSON.stringify({ at: Date.now(), request, id, state, simRate, paused, slewing, crash }));
    renameSync(`${file}.new`, file);
  } catch {
    // If the file can't be written, the flight still goes on, but a new backend can't resume it.
  }
  return true;
};

export const resumeStoredFlight = (reference: ReferenceQueries, folder: string): FlightInProgress | null => {
  try {
    const { at, request, ...progress } = JSON.parse(readFileSync(fileIn(folder), 'utf8'));
    const awayMs = Math.max(0, Date.now() - at);
    // After this time, the game can't resume the flight either.
    if (awayMs >= MAX_FLIGHT_RECONNECT_MS) return null;
    return advanceFlightUnlessStopped({ ...createSimulatedFlight(reference, request), ...progress }, awayMs / 1000);
  } catch {
    // If no flight is stored, or only one in the form of an earlier version, there is nothing to resume.
    return null;
  }
};
