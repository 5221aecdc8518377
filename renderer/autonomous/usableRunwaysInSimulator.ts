/** Asks the simulator whether a crew could land at an airport. Hired crews avoid an airport only if the simulator says no. */
import type { AirportFacilityResult } from '../../rules/records/simulatorMessages.ts';
import { anyObject, parseAndCheckJson } from '../../rules/valueShapes.ts';

/** "unavailable" means that the simulator couldn't tell. The next search asks again. */
export type RunwayCheckResult = 'valid' | 'invalid' | 'unavailable';

const PERSISTENT_VALID_CACHE_KEY = 'wl_msfs_valid_runway_icaos';

const readCodes = (storage: Pick<Storage, 'getItem'>): string[] => {
  try {
    const stored = parseAndCheckJson(storage.getItem(PERSISTENT_VALID_CACHE_KEY), anyObject) ?? {};
    return Object.entries(stored).flatMap(([icao, isValid]) => (isValid === true ? icao.toUpperCase() : []));
  } catch {
    // If the storage can't be read, the simulator is asked again.
    return [];
  }
};

/** Remembers permanently which airports have a usable runway, because runways rarely disappear. */
export const createPersistentValidIcaoCache = (storage: Pick<Storage, 'getItem' | 'setItem'>) => {
  const known = new Set(readCodes(storage));
  return {
    has: (icao: string): boolean => known.has(icao.toUpperCase()),
    remember: (icao: string): void => {
      known.add(icao.toUpperCase());
      try {
        storage.setItem(PERSISTENT_VALID_CACHE_KEY, JSON.stringify(Object.fromEntries([...known].map((code) => [code, true]))));
      } catch {
        // If the storage is full, the simulator is asked again after the next start.
      }
    },
  };
};

const judge = (answer: AirportFacilityResult): RunwayCheckResult => {
  if (!answer.ok) return 'unavailable';
  const { hasAirport, hasRunway, hasLandableRunwayEnd } = answer.facility;
  return hasAirport && hasRunway && hasLandableRunwayEnd ? 'valid' : 'invalid';
};

/** Asks the simulator about one airport at a time, because it can't handle two requests at once. An answer can take a minute. */
export const createMsfsRunwayVerifier = (
  requestFacility: (icao: string) => Promise<AirportFacilityResult>,
  cache: ReturnType<typeof createPersistentValidIcaoCache>,
) => {
  const outcomes = new Map<string, RunwayCheckResult>();
  const asked = new Map<string, Promise<RunwayCheckResult>>();
  let last: Promise<unknown> = Promise.resolve();

  const ask = async (icao: string): Promise<RunwayCheckResult> => {
    // A failed request or an unreadable answer counts as "unavailable". Without this, the error would stop the requests that
    // still wait.
    const outcome = await requestFacility(icao)
      .then(judge)
      .catch(() => 'unavailable' as const);
    asked.delete(icao);
    if (outcome !== 'unavailable') outcomes.set(icao, outcome);
    if (outcome === 'valid') cache.remember(icao);
    return outcome;
  };
  return {
    verify: async (code: string): Promise<RunwayCheckResult> => {
      const icao = code.toUpperCase();
      if (cache.has(icao)) return 'valid';
      const known = outcomes.get(icao) ?? asked.get(icao);
      if (known) return known;
      const answer = last.then(() => ask(icao));
      asked.set(icao, answer);
      last = answer;
      return answer;
    },
  };
};

let verifier: ReturnType<typeof createMsfsRunwayVerifier> | undefined;

/** Uses one verifier for the whole page, so that the simulator gets only one request at a time. */
export const verifyMsfsRunway = (icao: string): Promise<RunwayCheckResult> => {
  verifier ??= createMsfsRunwayVerifier(window.simAPI.getAirportFacility, createPersistentValidIcaoCache(localStorage));
  return verifier.verify(icao);
};

export const isMsfsFacilityConnected = async (): Promise<boolean> =>
  (await window.simAPI.getCurrentStatus().catch(() => false)) === true;
