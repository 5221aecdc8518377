/** Sends aircraft to the hub or to another airport, and ends their crews' search for a mission. */
import type { ServerAnswerForSettle } from '../../bridge/channelDeclarations.ts';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { parseAiSearch } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import { type AircraftFacts, findAircraftActions } from '../../rules/fleet/aircraftActions.ts';
import { canStartManualFerry } from '../../rules/fleet/ferry.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { isAircraftUnknownToServer, sendAircraftHomeWithoutServer } from '../state/aircraftUnknownToServer.ts';
import { logFerryStart } from '../state/eventLogLines.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { cancelAiMission } from '../state/playerAircraftAndCrewMissions.ts';
import { findAircraftByServerId } from '../state/playerStore.ts';
import { applyServerAnswer } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { readAircraftFactsById, type useOwnedAircraftFacts } from './aircraftCrewAndMaintenance.ts';
import { transitionAircraftState } from './fleetActions.ts';
import { type AircraftMoveToHub, openHangarDialog, showRequestQueued, showToast } from './hangarStore.ts';

/** Changes an aircraft's state, and tells the player whether that has worked. If `done` is null, only a failure is told. */
export const changeAircraftStateWithToast = (
  id: number,
  event: Parameters<typeof transitionAircraftState>[1],
  done: readonly [text: TextKey, icon: string] | null,
  failed: TextKey,
): boolean => {
  try {
    transitionAircraftState(id, event);
    if (done) showToast(t(done[0]), done[1]);
    return true;
  } catch (error) {
    console.warn('[hangar]', event, error);
    showToast(t(failed), '⚠️');
    return false;
  }
};

export const openMoveAircraftToHubDialog = (aircraftId: number): void => {
  const current = readAircraftFactsById(aircraftId);
  if (!current) return;
  const { hubIcao, hasCrewMission, crewMission } = current.facts;
  const fromIcao = current.aircraft.parked_icao;
  if (!hubIcao) showToast(t('hgr_toast_no_hub'), '⚠️');
  else if (fromIcao === hubIcao && !hasCrewMission) showToast(t('hgr_toast_already_hub'), '✅');
  else openHangarDialog({ kind: 'hub move', aircraftId, fromIcao, hubIcao, missionId: crewMission?.id ?? null });
};

/**
 * Returns true when the aircraft moves. Also returns true when the server hasn't answered yet, because the request is then
 * repeated until it does.
 */
const isUnderWay = <Data>(call: ServerAnswerForSettle<Data>, receive: (data: Data) => void): Promise<boolean> =>
  settle(call, {
    done: (data) => {
      receive(data);
      return true;
    },
    refused: () => false,
    // Without a request id, the request was never sent, and won't be repeated.
    unanswered: ({ requestId }) => requestId !== undefined && showRequestQueued(),
  });

type Known = Pick<ReturnType<typeof useOwnedAircraftFacts>, 'crewMission' | keyof AircraftFacts>;

/** Whether the aircraft can still move to the hub, and nothing has changed since the player was asked. */
export const isMoveToHubStillPossible = ({ fromIcao, hubIcao, missionId }: AircraftMoveToHub, facts: Known): boolean =>
  facts.hubIcao === hubIcao &&
  facts.aircraft.parked_icao === fromIcao &&
  (facts.crewMission?.id ?? null) === missionId &&
  findAircraftActions(facts, getUtcNow()).hubMove === 'possible';

const sendHome = async (aircraft: OwnedAircraft, hubIcao: string, mission: AiMissionRow | undefined): Promise<boolean> => {
  const session = mission?.server_session_id;
  if (session) {
    const claimed = Math.min(mission.elapsed_sec, mission.total_sec);
    return isUnderWay(window.v1API.aiReturnHub(session, hubIcao, claimed), applyServerAnswer);
  }
  // A mission without `server_session_id` is from an older version of the game. It is only in the save, and is cancelled there.
  if (mission) await cancelAiMission(mission.pilot_hired_id);
  if (isAircraftUnknownToServer(aircraft)) {
    await sendAircraftHomeWithoutServer(aircraft, hubIcao, mission);
    return true;
  }
  return isUnderWay(window.v1API.aircraftRelocate(aircraft.id, hubIcao, 'HUB_MOVE'), applyServerAnswer);
};

/** Returns whether the aircraft is on its way to the hub, or will be as soon as the server answers. */
export const moveToHubNow = async (asked: AircraftMoveToHub): Promise<boolean> => {
  const current = readAircraftFactsById(asked.aircraftId);
  const isPossible = current !== undefined && isMoveToHubStillPossible(asked, current.facts);
  const request = `[hangar:${asked.missionId === null ? 'hub-move' : 'ai-return-hub'}] request`;
  const send = () => isPossible && sendHome(current.aircraft, asked.hubIcao, current.facts.crewMission);
  const moves = (await runOrLogError(request, send)) ?? false;
  await runOrLogError('[hangar] projection refresh', refreshMovementProjection);
  if (!moves) showToast(t('hgr_hubmove_failed'), '⚠️');
  return moves;
};

/** Returns the aircraft as it is now. Returns undefined when it can't leave, or when it is no longer where the player saw it. */
const currentManualFerryAircraft = (shown: OwnedAircraft): OwnedAircraft | undefined => {
  const current = readAircraftFactsById(shown.id);
  const isSame =
    current?.aircraft.server_instance_id === shown.server_instance_id && current.aircraft.parked_icao === shown.parked_icao;
  const { isOnAir = false, isOverdue = false } = current?.facts ?? {};
  return isSame && canStartManualFerry(current.aircraft, isOnAir, isOverdue) ? current.aircraft : undefined;
};

/** Sends the aircraft to another airport. Returns null, or why that isn't possible. */
export const startFerry = async (shown: OwnedAircraft, toIcao: string): Promise<TextKey | null> => {
  if (!currentManualFerryAircraft(shown)) return 'hgr_ferry_state_changed';
  const starts = await isUnderWay(window.v1API.aircraftRelocate(shown.id, toIcao, 'FERRY'), receiveFerryAnswer);
  return starts ? null : 'hgr_ferry_request_failed';
};

export const receiveFerryAnswer = (data: ServerReplyData<'POST /v1/operations/relocate'>): void => {
  const { instance_id, to_icao } = data.relocation;
  applyServerAnswer(data);
  const moved = findAircraftByServerId(instance_id);
  if (moved) logFerryStart(formatAircraftLabel(moved), data.aircraft.location_icao ?? '', to_icao);
  showToast(fill(t('hgr_ferry_started'), { icao: msfsAirportCode(to_icao) }), '✈️');
};

export const cancelMissionSearch = async ({ id }: OwnedAircraft): Promise<void> => {
  const current = readAircraftFactsById(id);
  const plan = parseAiSearch(current?.aircraft.ai_search_json);
  if (!plan || !current || !findAircraftActions(current.facts, getUtcNow()).canCancelSearch) return;
  const answer = await window.v1API.aiSearch(id, { action: 'cancel', searchId: plan.id }).catch((error) => {
    console.error('[hangar] search', error);
    return null;
  });
  refreshMovementProjection();
  // Even if the answer was lost, the crew might have stopped searching for a mission.
  const after = readAircraftFactsById(id)?.aircraft;
  const isStopped = after?.ai_status === 'AWAITING_APPROVAL' && !after.ai_search_json;
  if (!answer?.ok && !isStopped) showToast(t('hgr_cancel_search_failed'), '⚠️');
};
