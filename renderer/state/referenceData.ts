/** Airports and aircraft types, read once for the whole page. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { withGeneralMissionPolicy } from '../../rules/missions/generalMissionPolicy.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';

/** By the stored code. Null: there is no such airport. Missing: nobody has asked, or the answer is still on its way. */
export const useAirports = create<Readonly<Record<string, AirportWithRunways | null>>>(() => ({}));

const asked = new Map<string, Promise<void>>();

const ask = async (icao: string): Promise<readonly [string, AirportWithRunways | null][]> => {
  try {
    return [[icao, await window.airportsAPI.getByIcao(icao)]];
  } catch (error) {
    console.warn(`[offers] no airport ${icao}:`, error);
    // The next one who needs it asks again.
    asked.delete(icao);
    return [];
  }
};

/** Told in one go: a large fleet has hundreds, and lists are drawn anew with each change. */
const loadTogether = async (icaos: readonly string[]): Promise<void> => {
  const answers = await Promise.all(icaos.map(ask));
  useAirports.setState(Object.fromEntries(answers.flat()));
};

/** Done when each of them is known or can't be found out. */
export const loadAirports = async (icaos: readonly string[]): Promise<void> => {
  const unknown = [...new Set(icaos)].filter((icao) => !asked.has(icao));
  if (unknown.length > 0) {
    const loading = loadTogether(unknown);
    for (const icao of unknown) asked.set(icao, loading);
  }
  await Promise.all(icaos.map((icao) => asked.get(icao)));
};

/** Loads the airport. Null until it is known, and when there is no such airport. */
export const useAirport = (icao: string | null | undefined): AirportWithRunways | null => {
  useEffect(() => void (icao && loadAirports([icao])), [icao]);
  return useAirports((airports) => (icao ? (airports[icao] ?? null) : null));
};

/** With the distances of general missions. Null until it has been read. */
export const useCatalogue = create<{ readonly types: readonly CatalogueAircraft[] | null }>(() => ({ types: null }));

const noTypes: readonly CatalogueAircraft[] = [];

/** None until they are known. */
export const useAircraftTypes = (): readonly CatalogueAircraft[] => useCatalogue(({ types }) => types ?? noTypes);

export const loadCatalogue = async (): Promise<void> => {
  if (useCatalogue.getState().types) return;
  try {
    const types = await window.aircraftAPI.getAll();
    useCatalogue.setState({ types: types.map(withGeneralMissionPolicy) });
  } catch (error) {
    console.warn('[offers] no aircraft types:', error);
  }
};
