/**
 * Tells the server about a company that it doesn't know: its money, career, aircraft, staff and items. Such a company was founded
 * before there was a game server, or the server has lost it.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { CompanyImportedFromSave, MoneyAndProgressImportedFromSave } from '../../rules/records/server/accountCalls.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { isNumber, textOrEmpty } from '../readUntypedValues.ts';
import { readSaveReadiness } from '../save/isCompanyInSave.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { readSavedCompanyState, type SavedCompanyState } from './companyState.ts';

export interface CompanyUploadServices extends Pick<EconomyMirror, 'applyEconomyMirror'>, Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly importAircraft: PageCallHandlers['v1:aircraft-import'];
  readonly importEmployees: PageCallHandlers['v1:employee-import'];
}

export const createCompanyUploadHandlers = (services: CompanyUploadServices) => {
  const { v1Caller, save, importAircraft, importEmployees, applyEconomyMirror } = services;
  const hasGame = (): boolean => readSaveReadiness(save.getGameStateDb) === 'READY';
  const noGame = () => localFailure('GAME_NOT_INITIALIZED', true);

  const importState = async () => {
    if (!hasGame()) return noGame();
    const state = buildStateImportPayload(readSavedCompanyState(save.getGameStateDb()));
    return v1Caller.mutate('importState', { state }, 'import-state');
  };

  return {
    'v1:import-state': importState,
    /** Imports the money last: after that, the server decides everything, and would delete whatever hasn't been imported. */
    'v1:import-economy': async () => {
      if (!hasGame()) return noGame();
      for (const importPart of [importAircraft, importEmployees, importState]) {
        const result = await importPart();
        if (!result.ok) return result;
      }
      const user = save.getGameStateDb().prepare<[], UserStatusRow>('SELECT * FROM user_status WHERE id = 1').get();
      const body = { source: 'LOCAL_SAVE', snapshot: toImportSnapshot(user ?? {}) } as const;
      const result = await v1Caller.mutate('importEconomy', body, 'import-economy');
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
  } satisfies Partial<PageCallHandlers>;
};

const whole = (value: unknown, missing = 0, lowest = 0, highest = Number.MAX_SAFE_INTEGER): number =>
  isNumber(value) ? Math.min(highest, Math.max(lowest, Math.floor(value))) : missing;

const toImportSnapshot = (user: Partial<UserStatusRow>): MoneyAndProgressImportedFromSave => ({
  balance: whole(user.balance, 0, Number.MIN_SAFE_INTEGER),
  special_currency: whole(user.special_currency),
  loan_amount: whole(user.loan_amount),
  xp: whole(user.xp),
  level: whole(user.level, 1, 1, 50),
  reputation: whole(user.reputation, 20, 0, 100),
  flight_seconds_acc: whole(user.flight_seconds_accumulator),
  // The times stay empty, because the server begins a new week at the import.
  cycle_started_at: '',
  next_settlement_at: '',
  server_time: '',
  last_settled_at: null,
});

const buildStateImportPayload = ({ career, items, ...local }: SavedCompanyState): CompanyImportedFromSave => ({
  hub_icao: textOrEmpty(local.hubIcao) || null,
  current_airport_icao: textOrEmpty(local.currentAirportIcao) || null,
  office_level: whole(local.officeLevel, 1, 1, 4),
  hub_transfer_used: local.hubTransferUsed > 0,
  training_manual: whole(local.trainingManual),
  pilot_rating_index: whole(local.pilotRatingIndex, 0, 0, 4),
  career: {
    total_flights: whole(career.totalFlights),
    total_distance_nm: whole(career.totalDistanceNm),
    total_flight_sec: whole(career.totalFlightTimeMin * 60),
    ai_missions_done: career.aiMissionsDone,
    total_earnings: whole(career.totalEarnings),
  },
  items: items
    .map(({ item_id, quantity }) => ({ item_id, quantity: whole(quantity) }))
    .filter(({ item_id, quantity }) => textOrEmpty(item_id) && quantity > 0),
});
