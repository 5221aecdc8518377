/** Loads airports and aircraft types. The whole page shares them, so that each is loaded only once. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { withGeneralMissionPolicy } from '../../rules/missions/missionDistanceRulesByAircraft.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';

/**
 * The loaded airports, by the airport code in the save. An airport is null when it doesn't exist, and missing until it is loaded.
 */
export const useAirports = create<Readonly<Record<string, AirportWithRunways | null>>>(() => ({}));

const asked = new Map<string, Promise<void>>();

const ask = async (icao: string): Promise<readonly [string, AirportWithRunways | null][]> => {
  try {
    return [[icao, await window.airportsAPI.getByIcao(icao)]];
  } catch (error) {
    console.warn(`[offers] no airport ${icao}:`, error);
    // Without this, an airport that failed to load would never be asked for again.
    asked.delete(icao);
    return [];
  }
};

/**
 * Loads the airports, then changes the store only once. A large fleet needs hundreds of airports, and each change renders the
 * lists again.
 */
const loadTogether = async (icaos: readonly string[]): Promise<void> => {
  const answers = await Promise.all(icaos.map(ask));
  useAirports.setState(Object.fromEntries(answers.flat()));
};

/** Resolves when every airport has been loaded, or has failed to load. */
export const loadAirports = async (icaos: readonly string[]): Promise<void> => {
  const unknown = [...new Set(icaos)].filter((icao) => !asked.has(icao));
  if (unknown.length > 0) {
    const loading = loadTogether(unknown);
    for (const icao of unknown) asked.set(icao, loading);
  }
  await Promise.all(icaos.map((icao) => asked.get(icao)));
};

/** Loads the airport, and returns it once it is known. Returns null until then, and if there is no such airport. */
export const useAirport = (icao: string | null | undefined): AirportWithRunways | null => {
  useEffect(() => void (icao && loadAirports([icao])), [icao]);
  return useAirports((airports) => (icao ? (airports[icao] ?? null) : null));
};

/** All aircraft types, each with the distances of the ordinary missions that it can fly. Null until the types are loaded. */
export const useAircraftCatalogue = create<{ readonly types: readonly CatalogueAircraft[] | null }>(() => ({ types: null }));

const noTypes: readonly CatalogueAircraft[] = [];

/** Returns an empty list until the types are loaded. */
export const useAircraftTypes = (): readonly CatalogueAircraft[] => useAircraftCatalogue(({ types }) => types ?? noTypes);

export const loadAircraftCatalogue = async (): Promise<void> => {
  if (useAircraftCatalogue.getState().types) return;
  try {
    const types = await window.aircraftAPI.getAll();
    useAircraftCatalogue.setState({ types: types.map(withGeneralMissionPolicy) });
  } catch (error) {
    console.warn('[crew] master aircraft specs unavailable', error);
  }
};
