/** The local save: player and company, fleet, staff, hubs, airport caches, stored mission, check ride, new game. */
import { anything, number, record, text } from './checks.ts';
import { answers, none, request, sync, takes } from './table.ts';

type Row = Record<string, unknown>;

export const gameStateAPI = {
  loadSync: sync('gamestate:load-sync', none, answers<unknown>()),
  writeProgressSync: sync(
    'gamestate:progress-write-sync',
    takes<[key: unknown, value: unknown, epoch: unknown]>(anything, anything, anything),
    answers<{ ok: true } | { ok: false; code: string }>(),
  ),
  saveUser: request('gamestate:save-user', takes<[fields: Row]>(record), answers<boolean>()),
  addVisited: request('gamestate:add-visited', takes<[icao: string]>(text), answers<true>()),
  applyStartBonus: request('gamestate:apply-start-bonus', takes<[amount: unknown]>(anything), answers<true>()),
  getEmployees: request('gamestate:get-employees', none, answers<Row[]>()),
  upsertEmployee: request('gamestate:upsert-employee', takes<[emp: Row]>(record), answers<true | number>()),
  deleteEmployee: request('gamestate:delete-employee', takes<[hired_id: number]>(number), answers<true>()),
  getAircraft: request('gamestate:get-aircraft', none, answers<Row[]>()),
  upsertAircraft: request('gamestate:upsert-aircraft', takes<[ac: Row]>(record), answers<{ id: number }>()),
  deleteAircraft: request(
    'gamestate:delete-aircraft',
    takes<[id: number]>(number),
    answers<{ ok: true } | { ok: false; reason: 'active_maintenance' | 'active_ai_mission' }>(),
  ),
  getHubs: request('gamestate:get-hubs', none, answers<Row[]>()),
  setHub: request('gamestate:set-hub', takes<[icao: string]>(text), answers<true>()),
  removeHub: request('gamestate:remove-hub', takes<[icao: string]>(text), answers<true>()),
  getAirportDev: request('gamestate:get-airport-dev', takes<[icao: string]>(text), answers<Row | null>()),
  investAirport: request('gamestate:invest-airport', takes<[icao: string, amount: number]>(text, number), answers<true>()),
  getAirportMissions: request('gamestate:get-airport-missions', takes<[icao: string]>(text), answers<Row | null>()),
  setAirportMissions: request(
    'gamestate:set-airport-missions',
    takes<[icao: string, missions: unknown, generatedAt: unknown, generationContext: unknown]>(
      text,
      anything,
      anything,
      anything,
    ),
    answers<true>(),
  ),
  clearAirportMissions: request('gamestate:clear-airport-missions', takes<[icao: string]>(text), answers<true>()),
  saveActiveMission: request(
    'gamestate:save-active-mission',
    takes<[missionJson: string, phase: string, progressJson: string]>(text, text, text),
    answers<boolean | { readySettlement: unknown }>(),
  ),
  clearActiveMission: request('gamestate:clear-active-mission', none, answers<boolean>()),
  calcWeeklyFees: request('gamestate:calc-weekly-fees', takes<[sinceDate: string]>(text), answers<unknown>()),
  assignStaff: request('gamestate:assign-staff', takes<[payload: Row]>(record), answers<true>()),
  assignPilot: request('gamestate:assign-pilot', takes<[payload: Row]>(record), answers<true>()),
  newGame: sync(
    'gamestate:new-game-sync',
    takes<[params: unknown]>(anything),
    answers<{ ok: true } | { ok: false; error: string }>(),
  ),
  startCheckRide: request('gamestate:start-check-ride', takes<[payload: Row]>(record), answers<true>()),
  completeCheckRide: request('gamestate:complete-check-ride', takes<[offerToken: string]>(text), answers<boolean>()),
  failCheckRide: request('gamestate:fail-check-ride', takes<[offerToken: string]>(text), answers<boolean>()),
} as const;
