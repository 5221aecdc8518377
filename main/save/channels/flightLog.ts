/*
 * Answers the page's calls about flights, money, recruitment draws and net worth. Each handler
 * fetches its databases through the getters at the moment of the call, hands them to a flight log
 * function and passes the result back. The write calls answer true once the entry is stored, and
 * only a transaction that can't be stored is answered with false instead of an error. Transactions
 * and the most flown aircraft type are completed with names from the reference data.
 */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import { readTransactions } from '../flightLog/cashTransactions.ts';
import {
  addFlight,
  addSettlement,
  addTransaction,
  logRecruitmentDraw,
  upsertNetWorthHistory,
} from '../flightLog/flightAndMoneyEntries.ts';
import {
  findHighestMissionPay,
  findLongestFlight,
  findMostFlownAircraftType,
  findMostFlownRoute,
  findMostVisitedAirport,
  getFlownAircraftTypeCount,
  getNetWorthHistory,
  readDailyBalanceAndChange,
  readLogbook,
  readRecentFlights,
  readWeeklyBalanceAndChange,
  readWeeklySettlements,
} from '../flightLog/statistics.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';

export interface FlightLogServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly reference: Pick<ReferenceQueries, 'aircraft'>;
  /** Returns the employee's Japanese name, or null when the catalogue has none. */
  readonly japaneseName: (employeeId: string) => string | null;
}

export const createFlightLogHandlers = ({ save, reference, japaneseName }: FlightLogServices) => {
  // The getters are taken off `save` and called on their own, so they must work without `this`.
  const { getGameStateDb, getFlightLogDb } = save;
  // Lookups for readTransactions. An aircraft id that the catalogue lacks gives null here, whereas
  // the top-aircraft answer falls back to the id itself.
  const catalogue = { japaneseName, aircraftType: (id: string) => reference.aircraft.getById(id)?.display_name ?? null };
  return {
    'flightlog:add-flight': (entry) => {
      addFlight(getFlightLogDb(), entry);
      return true;
    },
    'flightlog:add-transaction': (entry) => {
      try {
        // The database is fetched inside the try as well, so a failure to open it is also logged
        // and answered with false. The other write handlers let their errors through to the
        // caller.
        addTransaction(getFlightLogDb(), entry);
        return true;
      } catch (error) {
        console.warn('[cash-history] local history write failed', error);
        return false;
      }
    },
    'flightlog:add-gacha': (entry) => {
      logRecruitmentDraw(getFlightLogDb(), entry);
      return true;
    },
    'flightlog:add-settlement': (entry) => {
      addSettlement(getFlightLogDb(), entry);
      return true;
    },
    'flightlog:upsert-net-worth': (entry) => {
      upsertNetWorthHistory(getFlightLogDb(), entry);
      return true;
    },

    'flightlog:get-recent-flights': (limit) => readRecentFlights(getFlightLogDb(), limit),
    'flightlog:get-logs': (limit) => readLogbook(getFlightLogDb(), limit),
    'flightlog:get-transactions': (limit) => readTransactions(getFlightLogDb(), getGameStateDb(), catalogue, limit),
    'flightlog:get-settlements': (limit) => readWeeklySettlements(getFlightLogDb(), limit),

    'flightlog:get-flown-aircraft-type-count': () => getFlownAircraftTypeCount(getFlightLogDb()),
    'flightlog:get-top-airport': () => findMostVisitedAirport(getFlightLogDb()),
    'flightlog:get-top-aircraft': () => {
      const top = findMostFlownAircraftType(getFlightLogDb());
      // A falsy result is passed on unchanged, without a name lookup.
      return top && { ...top, display_name: reference.aircraft.getById(top.aircraft_id)?.display_name ?? top.aircraft_id };
    },
    'flightlog:get-top-route': () => findMostFlownRoute(getFlightLogDb()),
    'flightlog:get-longest-flight': () => findLongestFlight(getFlightLogDb()),
    'flightlog:get-best-earning': () => findHighestMissionPay(getFlightLogDb()),

    'flightlog:get-daily-balance': () => readDailyBalanceAndChange(getFlightLogDb()),
    'flightlog:get-weekly-balance': () => readWeeklyBalanceAndChange(getFlightLogDb()),
    'flightlog:get-net-worth-history': (limit) => getNetWorthHistory(getFlightLogDb(), limit),
  } satisfies Partial<PageCallHandlers>;
};
