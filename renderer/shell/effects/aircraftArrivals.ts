/** Announces arriving aircraft in the event log, and asks the server to confirm each arrival. */
import type { DeliveryCompletion } from '../../../bridge/market.ts';
import { getAllTransitingAircraft } from '../../../rules/fleet/aircraftMovedWithoutMission.ts';
import type { AiMissionRow } from '../../../rules/records/autonomousMissions.ts';
import { crewOfMission } from '../../autonomous/dispatch.ts';
import { combineCleanups } from '../../combineCleanups.ts';
import { confirmTransitArrival } from '../../hangar/fleetActions.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import { refreshUnreadCount } from '../../mail/unreadMail.ts';
import { findAircraft, usePlayerStore } from '../../state/playerStore.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { checkAiMissionProximity, checkFerryProximity, toFerryProximityTargets } from './aircraftNearDestinationNotices.ts';
import { callWhileAnybodyTravels } from './callWhileAnybodyTravels.ts';

/**
 * Describes a hired crew's flight for the event log. `remainMs` is the flying time that is left. It decreases only while the
 * player flies.
 */
export const describeCrewFlight = (mission: AiMissionRow) => {
  const aircraft = findAircraft(mission.aircraft_own_id);
  return {
    missionId: mission.id,
    acName: aircraft ? formatAircraftLabel(aircraft, crewOfMission(mission)) : mission.aircraft_id,
    toIcao: mission.to_icao,
    remainMs: Math.max(0, mission.total_sec - mission.elapsed_sec) * 1000,
  };
};

const tellOfArrivals = (): void => {
  const { aiActiveMissions, aircraft, hubIcaos } = usePlayerStore.getState();
  checkAiMissionProximity(aiActiveMissions.map(describeCrewFlight));
  const moving = getAllTransitingAircraft(aircraft, hubIcaos[0] ?? null);
  checkFerryProximity(toFerryProximityTargets(moving, getUtcNow()));
};

export const announceApproachingAircraft = (): (() => void) => {
  tellOfArrivals();
  return callWhileAnybodyTravels(tellOfArrivals);
};

/**
 * Asks the server to confirm one arrival after the other. If that fails, the main process reports the arrival again at its next
 * check.
 */
const confirmArrivals = async (arrived: readonly DeliveryCompletion[]): Promise<void> => {
  for (const { id, destIcao, etaIso } of arrived) {
    await confirmTransitArrival(id, destIcao, etaIso ?? '').catch((error) => console.error('[transit-arrival]', error));
  }
};

export const askServerToConfirmArrivals = (): (() => void) => {
  const { marketAPI } = window;
  return combineCleanups([
    marketAPI.onTransitCompleted((arrived) => void confirmArrivals(arrived)),
    marketAPI.onDeliveryCompleted((arrived) => void confirmArrivals(arrived).then(refreshUnreadCount)),
  ]);
};
