/**
 * Completes the mission of a hired crew that has arrived: requests the pay from the server, writes the ledger and the flight log,
 * and adds a receipt for the player.
 */
import { airportFees } from '../../rules/airports/airportFees.ts';
import { receiptFields } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { ledgerEntryKeyBuilders } from '../../rules/ledgerEntryKeyBuilders.ts';
import { pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import type { AiCompletionReceipt, AiMissionRow, CompletedAiMission } from '../../rules/records/autonomousMissions.ts';
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { FlightLogRow } from '../../rules/records/ledger.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { readRefusal } from '../../rules/serverRefusalReason.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { queueCrewFlightReceipts } from '../settlement/crewFlightReceipts.ts';
import { bookCash } from '../state/cashBook.ts';
import { logAiCompleted } from '../state/eventLogLines.ts';
import { mailGrounding } from '../state/maintenanceMails.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { applyServerAnswer } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { isAiCollectRetryable } from './crewFlightPayRetries.ts';
import { getAiAirportCoords } from './crewMission.ts';
import { crewOfMission } from './dispatch.ts';
import { endMissionFromOldSave } from './missionsFromOldSaves.ts';
import { reconcileAiWithServer } from './reconcileCrewMissionsWithServer.ts';

/**
 * What the receipt, the ledger and the flight log need besides the mission's row in the save. Most of it comes from the server's
 * answer.
 */
interface Collected {
  readonly drops: readonly string[];
  readonly lightingFee: number | null;
  readonly settlement?: AiCompletionReceipt['settlement'];
  /** The aircraft as it was before the landing, because a leased aircraft might have left the company since. */
  readonly flown?: OwnedAircraft | undefined;
}
const nothingMore: Collected = { drops: [], lightingFee: null };

/**
 * Asks the server to pay a mission. Returns the server's answer, "again" to repeat the request at the next tick, or "never" to
 * give up.
 */
const collect = async (row: AiMissionRow, sessionId: string): Promise<Collected | 'again' | 'never'> => {
  const { id, elapsed_sec, total_sec } = row;
  const flown = findAircraft(row.aircraft_own_id);
  const claimed = total_sec > 0 ? Math.min(elapsed_sec, total_sec) : elapsed_sec;
  const about = `id=${id}:session=${sessionId}`;
  const times = `claimed=${Math.round(claimed)}:total=${Math.round(total_sec)}`;
  window.v1API.diagMark(`aiCollect:attempt:${about}:${times}`);
  const understand = async (failure: V1Failure): Promise<Collected | 'again' | 'never'> => {
    const { code } = readRefusal(failure);
    const mayAskAgain = code === 'NOT_READY' || code === 'PROGRESS_REJECTED' || isAiCollectRetryable(failure);
    const refusal = `status=${failure.status}:code=${failure.code}:domain=${code ?? 'none'}:retryable=${mayAskAgain}`;
    const message = failure.message?.slice(0, 400) ?? '';
    window.v1API.diagMark(`aiCollect:fail:${about}:${refusal}:${times}:message=${message}`);
    if (code === 'MOVEMENT_REJECTED') return 'never';
    // This code means that the mission was already paid or cancelled. Comparing the save with the server's missions shows which.
    if (code === 'SESSION_NOT_ACTIVE') return (await reconcileAiWithServer('ended-session')) ? nothingMore : 'again';
    return mayAskAgain ? 'again' : 'never';
  };
  return settle<ServerReplyData<'POST /v1/ai-missions/collect'>, Collected | 'again' | 'never'>(
    window.v1API.aiCollect(sessionId, claimed),
    {
      done: (data) => {
        window.v1API.diagMark(`aiCollect:ok:${about}`);
        applyServerAnswer(data);
        const { drops, settlement } = data;
        return { drops, lightingFee: settlement.lighting_fee, settlement, flown };
      },
      refused: understand,
      unanswered: understand,
    },
  );
};

const logFlight = async (row: CompletedAiMission, aircraft: OwnedAircraft, lightingFee: number | null): Promise<void> => {
  const { from_icao: dep, to_icao: arr, aircraft_id, mission_type, distance_nm, completed_at } = row;
  const [arrival, type] = await Promise.all([getAiAirportCoords(arr), window.aircraftAPI.getById(aircraft_id)]);
  const fees = airportFees(arrival, { category: aircraft.category, mtowLbs: type?.mtow_lbs });
  await window.flightLogAPI.addFlight({
    dep,
    arr,
    aircraft_id,
    mission_type,
    distance_nm,
    is_ai_mission: 1,
    landing_fee: fees.landing,
    lighting_fee: lightingFee ?? fees.lighting,
    flight_time_min: Number((Number(hoursOf(row).toFixed(2)) * 60).toFixed(1)),
    ...(completed_at && { created_at: completed_at }),
  });
};

const hoursOf = ({ distance_nm, cruise_speed_kts }: AiMissionRow): number => distance_nm / cruise_speed_kts;

const bookReward = (row: CompletedAiMission, aircraft: OwnedAircraft | undefined): Promise<unknown> => {
  const { server_session_id, reward, from_icao, to_icao } = row;
  return bookCash(
    { data: { economy: usePlayerStore.getState() } },
    {
      type: 'AI_MISSION_REWARD',
      amount: reward,
      key: server_session_id && ledgerEntryKeyBuilders.crewFlight(server_session_id),
      description: `${from_icao}→${to_icao}${aircraft?.short_name ? ` [${aircraft.short_name}]` : ''}`,
    },
  );
};

const findItems = async (drops: readonly string[]): Promise<readonly ItemDefinition[]> => {
  if (drops.length === 0) return [];
  const catalogue = await window.itemsAPI.getAll();
  return drops.flatMap((itemId) => catalogue.find(({ item_id }) => item_id === itemId) ?? []);
};

/**
 * Writes a completed mission into the ledger and the flight log, and adds its receipt. If one entry fails, the others are still
 * written.
 */
const record = async (row: CompletedAiMission, { drops, lightingFee, flown }: Collected): Promise<void> => {
  const owned = findAircraft(row.aircraft_own_id);
  const aircraft = owned ?? flown;
  const label = aircraft ? formatAircraftLabel(aircraft, crewOfMission(row)) : row.aircraft_id;
  logAiCompleted(label, row.to_icao, row.reward);
  // The server has paid the mission only if the mission has a session id from the server. Missions from old saves have none.
  const isPaid = row.server_session_id !== null;
  if (isPaid) await runOrLogError('[AI] ledger', () => bookReward(row, aircraft));
  if (isPaid && owned && isWornOut(owned)) mailGrounding(owned);
  if (aircraft) await runOrLogError('[AI] flight log', () => logFlight(row, aircraft, lightingFee));
  const { addEmployeeFlightHours } = useStaffStore.getState();
  for (const pilot of [row.pilot_hired_id, row.copilot_hired_id]) if (pilot !== null) addEmployeeFlightHours(pilot, hoursOf(row));
  const droppedDefs = await findItems(drops).catch(() => []);
  queueCrewFlightReceipts({ ...row, droppedDefs });
};

/** Whether the flight log contains this mission's flight. The times of the entry and the mission may differ by up to a minute. */
const isLogged = ({ from_icao, to_icao, completed_at }: CompletedAiMission, flights: readonly FlightLogRow[]): boolean =>
  flights.some(({ dep, arr, created_at, is_ai_mission }) => {
    const apart = parseServerTimeMs(created_at) - parseServerTimeMs(completed_at ?? '');
    return is_ai_mission === 1 && dep === from_icao && arr === to_icao && Math.abs(apart) < 60_000;
  });

/** `onCompleted` is called when a mission is over and its crew is free again. */
export const createCompletionHandlers = (onCompleted: (row: CompletedAiMission) => void) => {
  /** The ids of missions that are being completed or are recorded already, so that none is recorded twice. */
  const begun = new Set<number>();
  const isFlying = (id: number): boolean => usePlayerStore.getState().aiActiveMissions.some((row) => row.id === id);

  const finish = async (row: AiMissionRow, collected: Collected): Promise<void> => {
    const { id, reward, server_session_id } = row;
    const { settlement } = collected;
    const d02_hired_id = pickBestDispatcherClient(useStaffStore.getState().employees)?.hired_id ?? null;
    const stored = await window.aiMissionsAPI.complete({ id, reward, server_session_id, d02_hired_id });
    // If a leased aircraft was returned after this landing, the save no longer contains the mission's row. The server's answer
    // then replaces the row.
    const done = stored ?? (settlement && { ...row, ...receiptFields(settlement), status: 'DONE', d02_hired_id });
    // If the mission was cancelled, there is nothing to record.
    if (!done) return;
    await record(done, collected);
    onCompleted(done);
  };

  const finishOld = async (row: AiMissionRow): Promise<void> => {
    const end = await endMissionFromOldSave(row);
    const done = await window.aiMissionsAPI.complete(end?.result ?? { id: row.id, reward: row.reward });
    refreshMovementProjection();
    if (!done) return;
    await runOrLogError('[AI] items', async () => {
      for (const item_id of end?.drops ?? []) await window.inventoryAPI.addItem({ item_id, source: 'AI_MISSION' });
    });
    const [xpGained = 0, copilotXpGained = 0] = end?.xp ?? [];
    await record({ ...done, xpGained, copilotXpGained }, { drops: end?.drops ?? [], lightingFee: null });
    onCompleted(done);
  };

  return {
    handleAiComplete: async (row: AiMissionRow): Promise<void> => {
      const { id, server_session_id: sessionId } = row;
      if (begun.has(id)) return;
      begun.add(id);
      try {
        if (!sessionId) {
          await finishOld(row);
          return;
        }
        const collected = await collect(row, sessionId);
        // The mission can be over in the save even if this request has failed or its answer was lost.
        if (!isFlying(id)) await finish(row, typeof collected === 'string' ? nothingMore : collected);
        else if (collected === 'again') begun.delete(id);
      } catch (error) {
        console.warn('[AI] not collected:', error);
        begun.delete(id);
      }
    },
    /** Records the missions that were paid while the program was closing, so that the player learns of them. */
    recordMissed: async (): Promise<void> => {
      const [done, flights] = await Promise.all([window.aiMissionsAPI.getDone(), window.flightLogAPI.getRecentFlights(-1)]);
      const owned = new Set(usePlayerStore.getState().aircraft.map(({ id }) => id));
      for (const row of done) {
        // Leaves out missions whose aircraft has left the fleet: their pay might be in the ledger already, although the flight
        // log lacks the flight.
        const isMissed = row.server_session_id && row.completed_at && owned.has(row.aircraft_own_id) && !isLogged(row, flights);
        if (!isMissed || begun.has(row.id)) continue;
        begun.add(row.id);
        await record(row, nothingMore);
      }
    },
    /** Records the missions of `before` that are no longer active, because the main process ended them after a late answer. */
    finishVanished: (before: readonly AiMissionRow[]): void => {
      for (const row of before.filter(({ id }) => !begun.has(id) && !isFlying(id))) {
        begun.add(row.id);
        finish(row, nothingMore).catch((error) => console.warn('[AI] not recorded:', error));
      }
    },
  };
};
