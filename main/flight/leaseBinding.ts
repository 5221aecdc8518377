/** Before it departs on a leased aircraft, a mission needs the server's receipt for it. */
import type { Handlers } from '../../bridge/objects.ts';
import type { Ground } from '../ground/ground.ts';
import { isGeneralCrewMission } from '../save/crewSnapshot.ts';
import { persistMissionCrew, readLocalActiveMission } from '../save/storedMission.ts';
import { operationIds } from '../serverLink/operationIds.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1Response.ts';
import { readMissionAircraft } from './missionAircraft.ts';

export interface LeaseBindingServices extends Pick<Ground, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
}

export const createMissionLeaseBind =
  ({ v1Caller, save }: LeaseBindingServices): Handlers['v1:mission-lease-bind'] =>
  async (offer_token, aircraftLocalId) => {
    const db = save.getGameStateDb();
    const { instanceId } = readMissionAircraft(db, aircraftLocalId);
    if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const mission = readLocalActiveMission(db);
    if (mission?.token !== offer_token || mission.selectedAircraftId !== aircraftLocalId) {
      return localFailure('MISSION_CHANGED', false);
    }
    const body = { offer_token, aircraft_instance_id: instanceId };
    // A contract keeps no receipt: it is bound at each departure.
    if (!isGeneralCrewMission(mission)) {
      return v1Caller.mutate('missionLeaseBind', body, operationIds.leaseBind(offer_token, instanceId));
    }
    if (mission.leaseAcceptance?.aircraft_instance_id === instanceId) {
      return { ok: true, replayed: true, data: { bound: true, lease_due_at: null } };
    }

    const recovery = { ...body, acceptance: true, legacy_recovery: true };
    const result = await v1Caller.mutate('missionLeaseBind', recovery, operationIds.leaseRecover(offer_token, instanceId));
    if (!result.ok) return result;
    if (result.data.terminal) return localFailure('MISSION_ENDED', false);
    const { acceptance: leaseAcceptance } = result.data;
    if (leaseAcceptance) {
      // Read again: the player may have given the mission up meanwhile.
      const current = readLocalActiveMission(save.getGameStateDb());
      if (current?.token !== offer_token) return localFailure('MISSION_CHANGED', false);
      persistMissionCrew(save.getGameStateDb(), { ...current, leaseAcceptance });
    }
    return result;
  };
