/** Keeps the list of airports to which no missions lead: those that the game server names, and those where nobody can land. */
import type { Database } from 'better-sqlite3';
import { fieldsOf } from '../readUntypedValues.ts';
import type { TextStorage } from './pendingRequestStorage.ts';

interface AirportExclusionSnapshot {
  /** The version of the server's list. */
  readonly version: number;
  readonly icaos: readonly string[];
}

export interface AirportExclusionCache {
  current(): AirportExclusionSnapshot;
  /** Fetches the server's list if it has a new version. Does this only once while the program runs. Never rejects. */
  syncOnce(serverVersion: unknown, fetch: () => Promise<unknown>): Promise<AirportExclusionSnapshot>;
}

const AIRPORT_CODE = /^[A-Z0-9-]{2,12}$/;

/** Reads the server's list. Returns null when any part of it is wrong. */
export const normalizeSnapshot = (value: unknown): AirportExclusionSnapshot | null => {
  const { version, icaos } = fieldsOf(value);
  if (!isVersion(version) || !Array.isArray(icaos)) return null;
  const codes = icaos.map((icao) => (typeof icao === 'string' ? icao.trim().toUpperCase() : ''));
  return codes.every((code) => AIRPORT_CODE.test(code)) ? { version, icaos: sortedOnce(codes) } : null;
};

const isVersion = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0;
const sortedOnce = (codes: readonly string[]): readonly string[] => [...new Set(codes)].sort();

export const createAirportExclusionCache = (storage: Pick<TextStorage, 'read' | 'write'>): AirportExclusionCache => {
  let snapshot = readStored(storage) ?? { version: 0, icaos: [] };
  let sync: Promise<AirportExclusionSnapshot> | null = null;

  const fetchNewer = async (serverVersion: unknown, fetch: () => Promise<unknown>): Promise<AirportExclusionSnapshot> => {
    if (!isVersion(serverVersion) || serverVersion === snapshot.version) return snapshot;
    try {
      const fetched = normalizeSnapshot(await fetch());
      if (fetched && fetched.version >= serverVersion) {
        storage.write(JSON.stringify(fetched));
        snapshot = fetched;
      }
    } catch (error) {
      console.warn('[server] The list of excluded airports stays as it was', error);
    }
    return snapshot;
  };

  return {
    current: () => snapshot,
    syncOnce: (serverVersion, fetch) => {
      sync ??= fetchNewer(serverVersion, fetch);
      return sync;
    },
  };
};

const readStored = (storage: Pick<TextStorage, 'read'>): AirportExclusionSnapshot | null => {
  try {
    return normalizeSnapshot(JSON.parse(storage.read() ?? 'null'));
  } catch {
    // If the stored list can't be read, it is fetched from the server again.
    return null;
  }
};

const CLOSED_AIRPORTS_SQL = `SELECT DISTINCT icao FROM airports
  WHERE msfs_runway_status IN ('ALL_RUNWAY_ENDS_CLOSED', 'OPEN_END_NO_LANDING_ALLOWED')`;

/** Also excludes the airports where the simulator lets nobody land. */
export const withMasterRunwayExclusions = (
  { version, icaos }: AirportExclusionSnapshot,
  airports: Database,
): AirportExclusionSnapshot => {
  const closed = airports.prepare<[], string>(CLOSED_AIRPORTS_SQL).pluck().all();
  return { version, icaos: sortedOnce([...icaos, ...closed.map((icao) => icao.toUpperCase())]) };
};
