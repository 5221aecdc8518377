/** Answers the page's calls about the save: player, company, fleet, staff, hubs and airports. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import type { PendingRequest } from '../../../rules/records/server/callResult.ts';
import type { Clock } from '../../clock.ts';
import {
  addHub,
  addVisitedAirport,
  cacheAirportMissionOffers,
  clearAirportMissions,
  investInAirport,
  readAirportDevelopment,
  readAirportMissionOffers,
  readHubs,
  removeHub,
} from '../gameState/airportDataInSave.ts';
import { readAircraft, readCompanyForPageStart } from '../gameState/companyForPage.ts';
import { deleteAircraft, upsertAircraft } from '../gameState/fleet.ts';
import { applyStartBonus, isPlayerSwitchingAircraft, saveRendererUserStatus } from '../gameState/playerChangesFromPage.ts';
import { assignPilot, assignStaff, deleteEmployee, readEmployees, upsertEmployee } from '../gameState/staff.ts';
import { calcWeeklyFees } from '../gameState/weeklyFees.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';
import type { CrewChangeRunner } from './crewChangeRunner.ts';

/**
 * What the handlers need from the rest of the main process. Each member is narrowed to the methods
 * used here, so a caller can supply a small substitute.
 */
export interface GameStateServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly reference: Pick<ReferenceQueries, 'aircraft' | 'employees' | 'airports' | 'isAirportsDbOpen'>;
  /**
   * Runs a crew change right away, or after the one that is under way. A waiting change is
   * rejected when another account signs in before its turn.
   */
  readonly runCrewLocalWrite: CrewChangeRunner;
  /** Returns the account's requests that the server hasn't answered yet. */
  readonly accountRequests: () => readonly PendingRequest[];
  /**
   * Gives the day of an investment, the time at which offers are cached and the end of the fee
   * period.
   */
  readonly clock: Pick<Clock, 'now'>;
}

/**
 * Handlers fall into three groups. Reads and simple writes go straight to the database and answer
 * at once. Writes that can affect the crew or the aircraft of a mission go through
 * runCrewLocalWrite. The database is fetched inside the function handed to it, so a change that
 * had to wait uses the database that is current when it runs.
 */
export const createGameStateHandlers = (services: GameStateServices) => {
  const { save, reference, runCrewLocalWrite, accountRequests, clock } = services;
  const { getGameStateDb } = save;
  // The day is counted in UTC: 08:00 on 1 January 2024 in Korea, nine hours ahead, still gives
  // 2023-12-31.
  const today = (): string => new Date(clock.now()).toISOString().slice(0, 10);
  /** Returns null for an unknown airport, and for every airport until the airport database has been opened. */
  const typeOfAirport = (icao: string): AirportType | null =>
    reference.isAirportsDbOpen() ? (reference.airports.getByIcao(icao)?.type ?? null) : null;
  /** Returns a handler that runs `write` and answers true. */
  const writing =
    <Args extends unknown[]>(write: (...args: Args) => void) =>
    (...args: Args): true => {
      // An error thrown here reaches the caller, so the answer true means that the write has
      // finished.
      write(...args);
      return true;
    };

  // `satisfies` checks each channel name and signature but keeps the exact set of handlers in the
  // return type. Where `writing` stands inside runCrewLocalWrite, it only builds the function, and
  // the runner decides when to call it.
  return {
    'gamestate:load-sync': () => readCompanyForPageStart(getGameStateDb(), reference),
    'gamestate:save-user': (fields) => {
      // The open requests are read together with the write and not when the call arrives, because
      // the list may have changed while a switch was waiting.
      const write = () => saveRendererUserStatus(getGameStateDb(), fields, accountRequests());
      // Switching aircraft also releases the previous one, so it has to take its turn among the
      // crew changes. Other fields are saved during the call.
      return isPlayerSwitchingAircraft(fields) ? runCrewLocalWrite(write) : write();
    },
    'gamestate:apply-start-bonus': writing((amount) => applyStartBonus(getGameStateDb(), amount)),
    'gamestate:add-visited': writing((icao) => addVisitedAirport(getGameStateDb(), icao)),

    'gamestate:get-employees': () => readEmployees(getGameStateDb()),
    'gamestate:upsert-employee': (employee) => runCrewLocalWrite(() => upsertEmployee(getGameStateDb(), employee)),
    'gamestate:assign-staff': (posting) => runCrewLocalWrite(writing(() => assignStaff(getGameStateDb(), posting))),
    'gamestate:assign-pilot': (seat) => runCrewLocalWrite(writing(() => assignPilot(getGameStateDb(), seat))),
    'gamestate:delete-employee': (hiredId) => runCrewLocalWrite(writing(() => deleteEmployee(getGameStateDb(), hiredId))),

    'gamestate:get-aircraft': () => readAircraft(getGameStateDb(), reference),
    'gamestate:upsert-aircraft': (aircraft) => upsertAircraft(getGameStateDb(), aircraft),
    'gamestate:delete-aircraft': (id) => runCrewLocalWrite(() => deleteAircraft(getGameStateDb(), id)),

    'gamestate:get-hubs': () => readHubs(getGameStateDb()),
    'gamestate:set-hub': writing((icao) => addHub(getGameStateDb(), icao)),
    'gamestate:remove-hub': writing((icao) => removeHub(getGameStateDb(), icao)),
    'gamestate:get-airport-dev': (icao) => readAirportDevelopment(getGameStateDb(), icao),
    'gamestate:invest-airport': writing((icao, amount) => investInAirport(getGameStateDb(), icao, amount, today())),
    'gamestate:get-airport-missions': (icao) => readAirportMissionOffers(getGameStateDb(), icao),
    'gamestate:set-airport-missions': writing((icao, missions, generatedAt, generationContext) =>
      cacheAirportMissionOffers(getGameStateDb(), icao, missions, clock.now(), generatedAt, generationContext),
    ),
    'gamestate:clear-airport-missions': writing((icao) => clearAirportMissions(getGameStateDb(), icao)),
    'gamestate:calc-weekly-fees': (sinceDate) =>
      calcWeeklyFees(getGameStateDb(), save.getFlightLogDb(), { sinceDate, now: clock.now() }, typeOfAirport),
  } satisfies Partial<PageCallHandlers>;
};
