/** Answers the calls about the account: its whole state, new games, names, mails and the import of old saves. */
import type {
  AccountCalls,
  AircraftImportedFromSave,
  CompanyImportedFromSave,
  EmployeeImportedFromSave,
  MoneyAndProgressImportedFromSave,
} from '../../rules/records/server/accountCalls.ts';
import {
  listOf,
  nonEmptyText,
  nullIfAbsent,
  number,
  oneOf,
  partlyCheckedObject,
  positiveWholeNumber,
  shapeWithFields,
  wholeNumber,
} from '../../rules/valueShapes.ts';
import { completedCrewFlights } from '../autonomous/hiredCrewFlights.ts';
import { importAircraft, importEconomy, importEmployees, importState } from '../company/importGameBegunWithoutServer.ts';
import { playerOrCompanyName, renamePlayerOrCompany, toAccountForClient } from '../company/nameChanges.ts';
import { findClaimedContract, giveBackContract } from '../contracts/claimedContract.ts';
import {
  defineMutation,
  defineMutationNeedingNoGame,
  defineQueryNeedingNoGame,
  type EndpointGroup,
} from '../endpointDefinition.ts';
import { startGame } from '../newGame.ts';
import { companyRecord } from '../playerGameState.ts';
import { conflict } from '../refusals.ts';
import { claimMail, mailsForPlayer } from '../rewardMails.ts';

const economySnapshot = partlyCheckedObject<MoneyAndProgressImportedFromSave>({
  balance: wholeNumber,
  special_currency: wholeNumber,
  loan_amount: wholeNumber,
  xp: wholeNumber,
  level: positiveWholeNumber,
  reputation: number,
});
const importedAircraft = partlyCheckedObject<AircraftImportedFromSave>({
  local_id: wholeNumber,
  aircraft_type_id: nonEmptyText,
  remaining_life_hours: number,
  hobbs_hours: number,
});
const importedEmployee = partlyCheckedObject<EmployeeImportedFromSave>({
  local_id: wholeNumber,
  employee_type_id: nonEmptyText,
  current_level: positiveWholeNumber,
});
const importedState = partlyCheckedObject<CompanyImportedFromSave>({
  office_level: positiveWholeNumber,
  career: partlyCheckedObject({ ai_missions_done: wholeNumber }),
  items: listOf(shapeWithFields({ item_id: nonEmptyText, quantity: positiveWholeNumber })),
});

export const account: EndpointGroup<AccountCalls> = {
  'GET /v1/state/ping': defineQueryNeedingNoGame({}, (context) => ({
    user_id: context.account.userId,
    airport_exclusion_version: 0,
  })),

  'GET /v1/airports/exclusions': defineQueryNeedingNoGame({}, () => ({ version: 0, icaos: [] })),

  'GET /v1/state/sync': defineQueryNeedingNoGame({}, (context) => {
    const { account, game, world, time, now } = context;
    return {
      server_time: time,
      // When `economy_imported` is true, the client deletes from its save whatever the server lacks. So it stays false until all
      // parts of an old game have been imported.
      migration: {
        economy_imported: game !== null && game.missingImports.length === 0,
        is_given_up: game === null && account.resetCount !== account.resetsAtBackup,
      },
      account: toAccountForClient(account),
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
      reward_mails: mailsForPlayer(context),
      lease_return_events: game?.leaseReturns ?? [],
      lease_renewals: game?.leaseRenewals ?? [],
    };
  }),

  'POST /v1/account/new-game': defineMutationNeedingNoGame(
    {
      hub_icao: nonEmptyText,
      aircraft_local_id: wholeNumber,
      employee_local_id: wholeNumber,
      registration: nullIfAbsent(nonEmptyText),
      reg_country: nullIfAbsent(nonEmptyText),
    },
    (context, wish) => {
      if (context.game) throw conflict('GAME_EXISTS');
      return startGame(context, wish);
    },
    'refused',
  ),

  'POST /v1/account/reset-game': defineMutationNeedingNoGame({}, (context) => {
    const held = findClaimedContract(context);
    if (context.game && held) giveBackContract({ ...context, game: context.game }, held.contract_id);
    context.game = null;
    context.account.resetCount += 1;
    // Otherwise the player's next company would be ranked with the assets of this one.
    context.account.globalRecords = {};
    return { reset_at: context.time, reset_count: context.account.resetCount };
  }),

  'POST /v1/account/rename': defineMutation(
    { target: oneOf('nickname', 'company_name'), name: playerOrCompanyName },
    renamePlayerOrCompany,
  ),

  'POST /v1/migration/import-economy': defineMutationNeedingNoGame({ snapshot: economySnapshot }, importEconomy),
  'POST /v1/migration/import-aircraft': defineMutationNeedingNoGame({ aircraft: listOf(importedAircraft) }, importAircraft),
  'POST /v1/migration/import-employees': defineMutationNeedingNoGame({ employees: listOf(importedEmployee) }, importEmployees),
  'POST /v1/migration/import-state': defineMutationNeedingNoGame({ state: importedState }, importState),

  'GET /v1/reward-mails': defineQueryNeedingNoGame({}, (context) => ({ mails: mailsForPlayer(context) })),
  'POST /v1/reward-mails/claim': defineMutation({ campaign_id: nonEmptyText }, (context, { campaign_id }) => {
    const mail = claimMail(context, campaign_id);
    return { economy: context.game.economy, mail };
  }),

  'POST /v1/feedback': defineMutationNeedingNoGame({ type: nonEmptyText, content: nonEmptyText }, (context, feedback) => {
    context.recordStore('feedback').put(context.time, feedback);
    return { accepted: true };
  }),
  'POST /v1/airports/reports': defineMutationNeedingNoGame(
    { airport_icao: nonEmptyText, reason: oneOf('AIRPORT_NOT_FOUND', 'NO_RUNWAY', 'NO_APPROACH') },
    (context, report) => {
      const reports = context.recordStore('airport reports');
      const id = `${report.airport_icao} ${report.reason}`;
      const already_reported = reports.get(id) !== null;
      reports.put(id, report);
      return { created: !already_reported, already_reported };
    },
  ),
};
