/** The account, its state as a whole, mails and the import of old saves. */
import type { AccountCalls } from '../../rules/records/server/accountCalls.ts';
import { fields, nothing, nullable, text, whole } from '../checks.ts';
import { type Area, accountMutation, accountQuery, notBuilt } from '../endpoint.ts';
import { companyRecord } from '../game.ts';
import { startGame } from '../newGame.ts';
import { conflict } from '../refusals.ts';

export const account: Area<AccountCalls> = {
  'GET /v1/state/ping': accountQuery(nothing, (turn) => ({ user_id: turn.account.userId, airport_exclusion_version: 0 })),

  'GET /v1/airports/exclusions': accountQuery(nothing, () => ({ version: 0, icaos: [] })),

  'GET /v1/state/sync': accountQuery(nothing, ({ account, game, world, time, now }) => ({
    server_time: time,
    migration: { economy_imported: game !== null },
    account: { nickname: account.nickname, company_name: account.companyName, company_tag: account.companyTag },
    economy: game?.economy ?? null,
    company: game && companyRecord(game, now),
    career: game?.career ?? { total_flights: 0, total_distance_nm: 0, total_flight_sec: 0, total_earnings: 0 },
    aircraft: game?.aircraft ?? [],
    employees: game?.employees ?? [],
    inventory: game?.inventory ?? [],
    visited_airports: game?.visitedAirports ?? [],
    gacha_pity: game?.pity ?? {},
    check_ride_paid_ratings: game?.paidCheckRides ?? [],
    maintenance: game?.maintenance.filter(({ status }) => status === 'ACTIVE') ?? [],
    ai_flight_history: [],
    reward_events: world.rewardEvents.filter(({ endsAt }) => Date.parse(endsAt) > now),
  })),

  'POST /v1/account/new-game': accountMutation(
    fields({
      hub_icao: text,
      aircraft_local_id: whole,
      employee_local_id: whole,
      registration: nullable(text),
      reg_country: nullable(text),
    }),
    (turn, wish) => {
      if (turn.game) throw conflict('GAME_EXISTS');
      return startGame(turn, wish);
    },
    'refused',
  ),

  'POST /v1/account/reset-game': accountMutation(nothing, (turn) => {
    turn.game = null;
    turn.account.resetCount += 1;
    return { reset_at: turn.time, reset_count: turn.account.resetCount };
  }),

  'POST /v1/account/rename': notBuilt,
  'POST /v1/migration/import-economy': notBuilt,
  'POST /v1/migration/import-aircraft': notBuilt,
  'POST /v1/migration/import-employees': notBuilt,
  'POST /v1/migration/import-state': notBuilt,
  'GET /v1/reward-mails': notBuilt,
  'POST /v1/reward-mails/claim': notBuilt,
  'POST /v1/feedback': notBuilt,
  'POST /v1/airports/reports': notBuilt,
};
