/**
 * Makes the server reserve a leased aircraft for the player's mission. Without the server's receipt, the mission can't depart.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { isGeneralCrewMission } from '../save/crewSnapshotInMission.ts';
import { persistMissionCrew, readLocalActiveMission } from '../save/storedMission.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { readMissionAircraft } from './missionAircraft.ts';

interface LeasedAircraftReservationServices extends Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
}

export const createLeasedAircraftReservation =
  ({ v1Caller, save }: LeasedAircraftReservationServices): PageCallHandlers['v1:mission-lease-bind'] =>
  async (offer_token, aircraftLocalId) => {
    const db = save.getGameStateDb();
    const { instanceId } = readMissionAircraft(db, aircraftLocalId);
    if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const mission = readLocalActiveMission(db);
    if (mission?.token !== offer_token || mission.selectedAircraftId !== aircraftLocalId) {
      return localFailure('MISSION_CHANGED', false);
    }
    const body = { offer_token, aircraft_instance_id: instanceId };
    // The receipt isn't stored for a competitive contract, so its leased aircraft is reserved again at each departure.
    if (!isGeneralCrewMission(mission)) {
      return v1Caller.mutate('missionLeaseBind', body, wishIdBuilders.leaseBind(offer_token, instanceId));
    }
    if (mission.leaseAcceptance?.aircraft_instance_id === instanceId) {
      return { ok: true, replayed: true, data: { bound: true, lease_due_at: null } };
    }

    const recovery = { ...body, acceptance: true, legacy_recovery: true };
    const result = await v1Caller.mutate('missionLeaseBind', recovery, wishIdBuilders.leaseRecover(offer_token, instanceId));
    if (!result.ok) return result;
    if (result.data.terminal) return localFailure('MISSION_ENDED', false);
    const { acceptance: leaseAcceptance } = result.data;
    if (leaseAcceptance) {
      // The mission is read again, because the player may have given it up while the server was asked.
      const current = readLocalActiveMission(save.getGameStateDb());
      if (current?.token !== offer_token) return localFailure('MISSION_CHANGED', false);
      persistMissionCrew(save.getGameStateDb(), { ...current, leaseAcceptance });
    }
    return result;
  };
