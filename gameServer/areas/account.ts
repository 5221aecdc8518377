/** Answers the calls about the account: its whole state, new games, names, mails and the import of old saves. */
import type {
  AccountCalls,
  OldSaveAircraft,
  OldSaveEconomy,
  OldSaveEmployee,
  OldSaveState,
} from '../../rules/records/server/accountCalls.ts';
import { completedCrewFlights } from '../autonomous/sessions.ts';
import { count, fields, keepAllFields, list, name, noParameters, nullable, number, oneOf, text, wholeNumber } from '../checks.ts';
import { importAircraft, importEconomy, importEmployees, importState } from '../company/legacyImport.ts';
import { accountRecord, rename } from '../company/nameChanges.ts';
import { findHeldContract, giveBackContract } from '../contracts/heldContract.ts';
import { accountMutation, accountQuery, type EndpointGroup, mutation } from '../endpoint.ts';
import { companyRecord } from '../game.ts';
import { startGame } from '../newGame.ts';
import { conflict } from '../refusals.ts';
import { claimMail, mailsForPlayer } from '../rewardMails.ts';

const economySnapshot = keepAllFields<OldSaveEconomy>(
  fields({
    balance: wholeNumber,
    special_currency: wholeNumber,
    loan_amount: wholeNumber,
    xp: wholeNumber,
    level: count,
    reputation: number,
  }),
);
const importedAircraft = keepAllFields<OldSaveAircraft>(
  fields({ local_id: wholeNumber, aircraft_type_id: text, remaining_life_hours: number, hobbs_hours: number }),
);
const importedEmployee = keepAllFields<OldSaveEmployee>(
  fields({ local_id: wholeNumber, employee_type_id: text, current_level: count }),
);
const importedState = keepAllFields<OldSaveState>(
  fields({
    office_level: count,
    career: fields({ ai_missions_done: wholeNumber }),
    items: list(fields({ item_id: text, quantity: count })),
  }),
);

export const account: EndpointGroup<AccountCalls> = {
  'GET /v1/state/ping': accountQuery(noParameters, (turn) => ({ user_id: turn.account.userId, airport_exclusion_version: 0 })),

  'GET /v1/airports/exclusions': accountQuery(noParameters, () => ({ version: 0, icaos: [] })),

  'GET /v1/state/sync': accountQuery(noParameters, (turn) => {
    const { account, game, world, time, now } = turn;
    return {
      server_time: time,
      // When `economy_imported` is true, the client deletes from its save whatever the server lacks. So it stays false until all
      // parts of an old game have been imported.
      migration: {
        economy_imported: game !== null && game.missingImports.length === 0,
        is_given_up: game === null && account.resetCount !== account.resetsAtBackup,
      },
      account: accountRecord(account),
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
      ai_flight_history: game ? completedCrewFlights(game) : [],
      reward_events: world.rewardEvents.filter(({ endsAt }) => Date.parse(endsAt) > now),
      reward_mails: mailsForPlayer(turn),
      lease_return_events: game?.leaseReturns ?? [],
      lease_renewals: game?.leaseRenewals ?? [],
    };
  }),

  'POST /v1/account/new-game': accountMutation(
    fields({
      hub_icao: text,
      aircraft_local_id: wholeNumber,
      employee_local_id: wholeNumber,
      registration: nullable(text),
      reg_country: nullable(text),
    }),
    (turn, wish) => {
      if (turn.game) throw conflict('GAME_EXISTS');
      return startGame(turn, wish);
    },
    'refused',
  ),

  'POST /v1/account/reset-game': accountMutation(noParameters, (turn) => {
    const held = findHeldContract(turn);
    if (turn.game && held) giveBackContract({ ...turn, game: turn.game }, held.contract_id);
    turn.game = null;
    turn.account.resetCount += 1;
    return { reset_at: turn.time, reset_count: turn.account.resetCount };
  }),

  'POST /v1/account/rename': mutation(fields({ target: oneOf('nickname', 'company_name'), name }), rename),

  'POST /v1/migration/import-economy': accountMutation(fields({ snapshot: economySnapshot }), importEconomy),
  'POST /v1/migration/import-aircraft': accountMutation(fields({ aircraft: list(importedAircraft) }), importAircraft),
  'POST /v1/migration/import-employees': accountMutation(fields({ employees: list(importedEmployee) }), importEmployees),
  'POST /v1/migration/import-state': accountMutation(fields({ state: importedState }), importState),

  'GET /v1/reward-mails': accountQuery(noParameters, (turn) => ({ mails: mailsForPlayer(turn) })),
  'POST /v1/reward-mails/claim': mutation(fields({ campaign_id: text }), (turn, { campaign_id }) => {
    const mail = claimMail(turn, campaign_id);
    return { economy: turn.game.economy, mail };
  }),

  'POST /v1/feedback': accountMutation(fields({ type: text, content: text }), (turn, feedback) => {
    turn.recordStore('feedback').put(turn.time, feedback);
    return { accepted: true };
  }),
  'POST /v1/airports/reports': accountMutation(
    fields({ airport_icao: text, reason: oneOf('AIRPORT_NOT_FOUND', 'NO_RUNWAY', 'NO_APPROACH') }),
    (turn, report) => {
      const reports = turn.recordStore('airport reports');
      const id = `${report.airport_icao} ${report.reason}`;
      const already_reported = reports.get(id) !== null;
      reports.put(id, report);
      return { created: !already_reported, already_reported };
    },
  ),
};
