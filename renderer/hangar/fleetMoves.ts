/** Aircraft sent home or to another airport, and crews that shall stop looking for work. */
import type { SealedAnswer } from '../../bridge/table.ts';
import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import { parseAiSearch } from '../../rules/autonomous/aiSearch.ts';
import { findAircraftActions } from '../../rules/fleet/aircraftActions.ts';
import { canStartManualFerry } from '../../rules/fleet/ferry.ts';
import type { AiMissionRow } from '../../rules/records/autonomous.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { logFerryStart } from '../state/eventLogLines.ts';
import { isLocal, sendHomeHere } from '../state/localAircraft.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { cancelAiMission } from '../state/playerCrew.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { takeOver } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { transitionAircraftState } from './fleetActions.ts';
import { readAircraft } from './fleetFacts.ts';
import { openHangarDialog, showToast, tellOfQueue } from './hangarStore.ts';

/** Tells the player what came of it. */
export const decide = (
  id: number,
  event: Parameters<typeof transitionAircraftState>[1],
  done: readonly [text: TextKey, icon: string],
  failed: TextKey,
): boolean => {
  try {
    transitionAircraftState(id, event);
    showToast(t(done[0]), done[1]);
    return true;
  } catch (error) {
    console.warn('[hangar]', event, error);
    showToast(t(failed), '⚠️');
    return false;
  }
};

export const askForHubMove = (aircraftId: number): void => {
  const current = readAircraft(aircraftId);
  if (!current) return;
  const { hubIcao, hasCrewMission } = current.facts;
  if (!hubIcao) showToast(t('hgr_toast_no_hub'), '⚠️');
  else if (current.aircraft.parked_icao === hubIcao && !hasCrewMission) showToast(t('hgr_toast_already_hub'), '✅');
  else openHangarDialog({ kind: 'hub move', aircraftId });
};

/** True when the aircraft moves, or will as soon as the server answers: its flight is not lost with an answer. */
const isUnderWay = <Data>(call: SealedAnswer<Data>, receive: (data: Data) => void): Promise<boolean> =>
  settle(call, {
    done: (data) => {
      receive(data);
      return true;
    },
    refused: () => false,
    // What was never sent is not sent again.
    unanswered: ({ requestId }) => requestId !== undefined && tellOfQueue(),
  });

const settleHere = (move: Promise<void>): Promise<boolean> =>
  move.then(
    () => true,
    (error) => {
      console.warn('[hangar] move', error);
      return false;
    },
  );

/** `shown` and `hubIcao` as the player was asked about them. False when the aircraft does not move. */
export const moveToHubNow = async (shown: OwnedAircraft, hubIcao: string, mission?: AiMissionRow): Promise<boolean> => {
  const current = readAircraft(shown.id);
  const isSame =
    current?.facts.hubIcao === hubIcao &&
    current.facts.hasCrewMission === (mission !== undefined) &&
    current.aircraft.parked_icao === shown.parked_icao &&
    findAircraftActions(current.facts, getUtcNow()).hubMove === 'possible';
  const claimed = mission && Math.min(mission.elapsed_sec, mission.total_sec);
  const session = mission?.server_session_id;
  const send = async (): Promise<boolean> => {
    if (session) return isUnderWay(window.v1API.aiReturnHub(session, hubIcao, claimed ?? 0), takeOver);
    // Flown for an older version: only this machine knows of it.
    if (mission) await cancelAiMission(mission.pilot_hired_id);
    if (isLocal(shown)) return settleHere(sendHomeHere(shown, hubIcao, mission));
    return isUnderWay(window.v1API.aircraftRelocate(shown.id, hubIcao, 'HUB_MOVE'), takeOver);
  };
  const moves = isSame && (await send());
  refreshMovementProjection();
  if (!moves) showToast(t('hgr_hubmove_failed'), '⚠️');
  return moves;
};

/** Undefined when it may not leave, or isn't any more where it was shown. */
const currentManualFerryAircraft = (shown: OwnedAircraft): OwnedAircraft | undefined => {
  const current = readAircraft(shown.id);
  const isSame =
    current?.aircraft.server_instance_id === shown.server_instance_id && current.aircraft.parked_icao === shown.parked_icao;
  const { isOnAir = false, isOverdue = false } = current?.facts ?? {};
  return isSame && canStartManualFerry(current.aircraft, isOnAir, isOverdue) ? current.aircraft : undefined;
};

/** The reason why it stays, or null. */
export const startFerry = async (shown: OwnedAircraft, toIcao: string): Promise<TextKey | null> => {
  if (!currentManualFerryAircraft(shown)) return 'hgr_ferry_state_changed';
  const starts = await isUnderWay(window.v1API.aircraftRelocate(shown.id, toIcao, 'FERRY'), receiveFerry);
  return starts ? null : 'hgr_ferry_request_failed';
};

export const receiveFerry = (data: ServerReplyData<'POST /v1/operations/relocate'>): void => {
  const { instance_id, to_icao } = data.relocation;
  takeOver(data);
  const moved = usePlayerStore.getState().aircraft.find(({ server_instance_id }) => server_instance_id === instance_id);
  if (moved) logFerryStart(formatAircraftLabel(moved), data.aircraft.location_icao ?? '', to_icao);
  showToast(fill(t('hgr_ferry_started'), { icao: msfsAirportCode(to_icao) }), '✈️');
};

export const cancelSearch = async ({ id }: OwnedAircraft): Promise<void> => {
  const current = readAircraft(id);
  const plan = parseAiSearch(current?.aircraft.ai_search_json);
  if (!plan || !current || !findAircraftActions(current.facts, getUtcNow()).canCancelSearch) return;
  const answer = await window.v1API.aiSearch(id, { action: 'cancel', searchId: plan.id }).catch((error) => {
    console.error('[hangar] search', error);
    return null;
  });
  refreshMovementProjection();
  // The answer may have been lost on the way.
  const after = readAircraft(id)?.aircraft;
  const isStopped = after?.ai_status === 'AWAITING_APPROVAL' && !after.ai_search_json;
  if (!answer?.ok && !isStopped) showToast(t('hgr_cancel_search_failed'), '⚠️');
};
