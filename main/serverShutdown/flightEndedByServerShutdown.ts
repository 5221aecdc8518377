/** Adds a flight to the flight log and the ledger after a server shutdown has ended it. */
import type { Database } from 'better-sqlite3';
import { ledgerEntryKeyBuilders } from '../../rules/ledgerEntryKeyBuilders.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../readUntypedValues.ts';
import { writeCashHistory } from '../save/ledger/recordCashHistory.ts';
import { addUniqueFlightKeyColumn } from '../save/schema/flightLogAndLedgerColumns.ts';
import { clearStoredMission, readStoredMissionCrewState } from '../save/storedMission.ts';
import { insertColumns } from '../save/writeRowsWithPermittedColumns.ts';
import type { MutationBody, MutationReplyData } from '../serverLink/serverCalls.ts';
import { readTokenClaims } from '../serverLink/tokenClaims.ts';

/** What the flight log and the ledger need, but the server's answer doesn't contain. */
interface ShutdownFlight {
  readonly offerId: string;
  readonly dep: string;
  readonly arr: string;
  readonly missionType: string;
  readonly distanceNm: number;
  /** The id of the aircraft's type in the catalogue. */
  readonly aircraftTypeId: string;
  readonly registration: string | null;
  readonly aircraftLocalId: number;
  /** When the settlement began, in UTC, with a space between date and time. */
  readonly createdAt: string;
}

export type EndedFlightPayRequest = MutationBody<'missionMaintenanceComplete'> & { readonly local: ShutdownFlight };

const readOffer = (offerToken: string) => {
  const { offer_id, payload } = readTokenClaims(offerToken);
  return { offerId: textOrEmpty(offer_id), signed: fieldsOf(payload) };
};

export const buildMaintenanceHistory = (
  offerToken: string,
  mission: ActiveMission,
  aircraft: Pick<OwnedAircraftRow, 'aircraft_id' | 'registration'>,
  createdAt: string,
): ShutdownFlight => {
  const { offerId, signed } = readOffer(offerToken);
  const dep = textOrEmpty(fieldsOf(signed.dep).icao) || textOrEmpty(mission.departure);
  const arr = textOrEmpty(fieldsOf(signed.arr).icao) || textOrEmpty(mission.arrival);
  const missionType = textOrEmpty(signed.mission_type) || textOrEmpty(mission.missionType);
  const { selectedAircraftId: aircraftLocalId } = mission;
  if (!offerId || !dep || !arr || !missionType || !isNumber(aircraftLocalId)) {
    throw new Error('MAINTENANCE_MISSION_IDENTITY_MISSING');
  }
  const { distance_nm, scope } = signed;
  const isKnown = isNumber(distance_nm) && distance_nm >= 0;
  if (!isKnown && scope !== 'competitive') throw new Error('MAINTENANCE_MISSION_DISTANCE_MISSING');
  const { aircraft_id: aircraftTypeId, registration } = aircraft;
  const flown = { dep, arr, missionType, distanceNm: isKnown ? distance_nm : 0 };
  return { offerId, ...flown, aircraftTypeId, registration, aircraftLocalId, createdAt };
};

export const paidRouteShareOf = ({ settlement }: Pick<MutationReplyData<'missionMaintenanceComplete'>, 'settlement'>): number =>
  settlement.maintenance?.progress_ratio ?? 1;

/**
 * Stores the settled flight, and ends the mission. Can safely be called again: each row is written only once, and the flight
 * counts for its aircraft only once.
 */
export const finalizeMaintenanceMission = (
  gameState: Database,
  flightLog: Database,
  { offer_token, xp_elapsed_sec = 0, local }: EndedFlightPayRequest,
  reply: MutationReplyData<'missionMaintenanceComplete'>,
): void => {
  const { settlement, economy } = reply;
  const { dep, arr, createdAt: created_at } = local;
  const { base_reward, weather_bonus, net_earned } = settlement;
  addUniqueFlightKeyColumn(flightLog);
  const log = flightLog.transaction(() => {
    const flight = {
      source_key: ledgerEntryKeyBuilders.offer(local.offerId),
      dep,
      arr,
      created_at,
      base_reward,
      net_earned,
      aircraft_id: local.aircraftTypeId,
      mission_type: local.missionType,
      fuel_cost: settlement.fuel_cost,
      landing_fee: settlement.landing_fee,
      lighting_fee: settlement.lighting_fee,
      region_bonus: settlement.region_bonus,
      weather_mult: base_reward > 0 ? 1 + weather_bonus / base_reward : 1,
      xp_gained: settlement.xp_gained + (settlement.player_xp_bonus ?? 0),
      landing_grade: settlement.landing_grade ?? null,
      landed_fpm: null,
      dep_lon: 0,
      distance_nm: local.distanceNm * paidRouteShareOf(reply),
      flight_time_min: xp_elapsed_sec / 60,
      registration: local.registration,
      weather_cat: settlement.dep_weather ?? null,
      is_check_ride: 0,
      is_ai_mission: 0,
    };
    insertColumns(flightLog, 'flight_log', flight, 'ON CONFLICT (source_key) DO NOTHING');
    if (net_earned === 0) return;
    writeCashHistory(flightLog, {
      source_key: settlement.txn_id
        ? ledgerEntryKeyBuilders.transaction(settlement.txn_id)
        : ledgerEntryKeyBuilders.offer(local.offerId),
      type: 'MISSION_REWARD',
      amount: net_earned,
      balance_after: economy.balance,
      description: `${dep}→${arr}`,
      created_at,
    });
  });
  log.immediate();

  const end = gameState.transaction(() => {
    // If the player has begun another mission since, that mission must stay.
    if (readStoredMissionCrewState(gameState).mission?.token !== offer_token) return;
    gameState
      .prepare('UPDATE owned_aircraft SET mission_count = COALESCE(mission_count, 0) + 1 WHERE id = ?')
      .run(local.aircraftLocalId);
    clearStoredMission(gameState);
  });
  end.immediate();
};
