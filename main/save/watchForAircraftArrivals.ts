/** Tells the page which aircraft have arrived. The message is repeated at each check, until the save shows the arrival. */
import type { Database } from 'better-sqlite3';
import type { DeliveryCompletion } from '../../bridge/market.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ClockWithServerTime } from '../clock.ts';
import type { PushToWindow } from '../handlers.ts';
import { readMainHub } from './gameState/airportDataInSave.ts';

const CHECK_INTERVAL_MS = 30_000;

type TravellingAircraft = Pick<OwnedAircraftRow, 'id' | 'transit_to_icao' | 'ferry_eta' | 'transit_eta'>;

/**
 * `now` is the server's current time, and `later` a minute after it, both as ISO strings. If a flight seems to begin in the
 * future (after `later`), a wrong clock has written its times. Such a flight is reported as arrived, and the server decides
 * whether that is true.
 */
interface Times {
  readonly now: string;
  readonly later: string;
}

const CLOCK_STEP_MS = 60_000;

/**
 * Finds the aircraft on delivery and ferry flights that should have arrived by now. Returns an empty list while the company has
 * no hub.
 */
const findDueDeliveries = (db: Database, times: Times): DeliveryCompletion[] => {
  const hub = readMainHub(db);
  if (hub === null) return [];
  return db
    .prepare<[Times], TravellingAircraft>(
      `SELECT id, transit_to_icao, ferry_eta, transit_eta FROM owned_aircraft
       WHERE status IN ('DELIVERY', 'FERRY')
         AND (ferry_eta <= @now OR (ferry_eta IS NULL AND dealer_icao IS NOT NULL) OR transit_started_at > @later)`,
    )
    .all(times)
    .map(({ id, transit_to_icao, ferry_eta }) => ({ id, destIcao: transit_to_icao ?? hub, etaIso: ferry_eta }));
};

/**
 * Finds the aircraft whose flight to another airport should be over, or returns null when there are none. A flight without a
 * destination ends at the hub. If the company has no hub, such a flight is left out.
 */
const findDueTransits = (db: Database, times: Times): DeliveryCompletion[] | null => {
  const due = db
    .prepare<[Times], TravellingAircraft>(
      `SELECT id, transit_to_icao, ferry_eta, transit_eta FROM owned_aircraft
       WHERE transit_eta <= @now OR (transit_eta IS NOT NULL AND transit_started_at > @later)`,
    )
    .all(times);
  if (due.length === 0) return null;
  const hub = readMainHub(db);
  return due.flatMap(({ id, transit_to_icao, transit_eta }) => {
    const destIcao = transit_to_icao || hub;
    return destIcao ? [{ id, destIcao, etaIso: transit_eta }] : [];
  });
};

interface DeliveryServices {
  readonly getGameStateDb: () => Database;
  readonly pushToWindow: PushToWindow;
  readonly clock: Pick<ClockWithServerTime, 'serverNow' | 'after'>;
}

/**
 * Checks for arrivals at once, and then every 30 s. The returned function stops the checks. It must be called before the save is
 * closed, because each further check would open the save again.
 */
export const watchForAircraftArrivals = ({ getGameStateDb, pushToWindow, clock }: DeliveryServices): (() => void) => {
  const checkDeliveries = (): void => {
    try {
      const db = getGameStateDb();
      const inMs = (ms: number) => new Date(clock.serverNow() + ms).toISOString();
      const times = { now: inMs(0), later: inMs(CLOCK_STEP_MS) };
      const deliveries = findDueDeliveries(db, times);
      if (deliveries.length > 0) pushToWindow('delivery:completed', deliveries);
      const transits = findDueTransits(db, times);
      if (transits) pushToWindow('transit:completed', transits);
    } catch (error) {
      console.error('[checkDeliveries]', error);
    }
  };
  let cancel = (): void => undefined;
  const checkAndWait = (): void => {
    checkDeliveries();
    cancel = clock.after(CHECK_INTERVAL_MS, checkAndWait);
  };
  checkAndWait();
  return () => cancel();
};
