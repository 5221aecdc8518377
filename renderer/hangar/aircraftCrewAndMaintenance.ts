/** Collects what the stores contain about an aircraft, in the form that the functions in `rules/` expect. */
import type { AircraftFacts } from '../../rules/fleet/aircraftActions.ts';
import { getHubMechanicsNotOnStrike } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import { aircraftMaintenanceStatus } from '../../rules/fleet/maintenanceInterval.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { findPilotInSeat, hasAssignedDispatchCrew, isAircraftOnAir } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { MissionStore } from '../state/missionStoreTypes.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { type StaffStore, useStaffStore } from '../state/staffStore.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { isInWorkshop } from './aircraftMaintenanceSessions.ts';

interface Surroundings extends Pick<MissionStore, 'activeMission' | 'phase'> {
  readonly assignedAircraftId: number | null;
  readonly hubIcao: string | null;
  /** The mission that the aircraft's hired crew flies. */
  readonly crewMission: AiMissionRow | undefined;
  readonly employees: StaffStore['employees'];
}

const findCrewMission = (missions: readonly AiMissionRow[], aircraftId: number): AiMissionRow | undefined =>
  missions.find(({ aircraft_own_id }) => aircraft_own_id === aircraftId);

type KnownAircraft = AircraftFacts & { readonly maintenance: ReturnType<typeof aircraftMaintenanceStatus> };

const describeAircraft = (aircraft: OwnedAircraft, surroundings: Surroundings): KnownAircraft => {
  const { id } = aircraft;
  const { hubIcao, employees, activeMission, phase } = surroundings;
  const maintenance = aircraftMaintenanceStatus(aircraft, employees, hubIcao);
  return {
    aircraft,
    hubIcao,
    maintenance,
    isPlayers: surroundings.assignedAircraftId === id,
    isOnAir: isAircraftOnAir(aircraft, activeMission, phase),
    hasCrewMission: surroundings.crewMission !== undefined,
    isInWorkshop: isInWorkshop(aircraft),
    hasCaptain: findPilotInSeat(employees, id, 'CAPTAIN') !== undefined,
    hasDispatchCrew: hasAssignedDispatchCrew(aircraft, employees),
    isOverdue: maintenance.overdue,
  };
};

/** Reads the aircraft as it is now. To be called before an action, and after each wait within it. */
export const readAircraftFactsById = (id: number) => {
  const { aircraft: fleet, assignedAircraftId, hubIcaos, aiActiveMissions } = usePlayerStore.getState();
  const aircraft = fleet.find((each) => each.id === id);
  const { activeMission, phase } = useMissionStore.getState();
  const surroundings = {
    assignedAircraftId,
    activeMission,
    phase,
    hubIcao: hubIcaos[0] ?? null,
    crewMission: findCrewMission(aiActiveMissions, id),
    employees: useStaffStore.getState().employees,
  };
  return aircraft && { aircraft, facts: { ...surroundings, ...describeAircraft(aircraft, surroundings) } };
};

/**
 * Returns why the aircraft can't be sent out. Maintenance is checked first, so that the player doesn't renew the lease in vain.
 */
export const findDispatchObstacle = (aircraft: OwnedAircraft): 'maintenance' | 'lease' | null => {
  const hubIcao = usePlayerStore.getState().hubIcaos[0];
  if (aircraftMaintenanceStatus(aircraft, useStaffStore.getState().employees, hubIcao).overdue) return 'maintenance';
  return isLeaseExpired(aircraft, getUtcNow()) ? 'lease' : null;
};

/** Returns what is known of the aircraft. The calling component is rendered again only when some of that may have changed. */
export const useOwnedAircraftFacts = (aircraft: OwnedAircraft) => {
  const surroundings: Surroundings = {
    assignedAircraftId: usePlayerStore((player) => player.assignedAircraftId),
    hubIcao: usePlayerStore((player) => player.hubIcaos[0] ?? null),
    crewMission: usePlayerStore((player) => findCrewMission(player.aiActiveMissions, aircraft.id)),
    employees: useStaffStore((staff) => staff.employees),
    activeMission: useMissionStore((mission) => mission.activeMission),
    phase: useMissionStore((mission) => mission.phase),
  };
  return { ...surroundings, ...describeAircraft(aircraft, surroundings) };
};

/** Returns the mechanics at the hub, or none when the aircraft is elsewhere. */
export const findAvailableMechanics = (
  { parked_icao }: Pick<OwnedAircraft, 'parked_icao'>,
  employees: readonly HiredEmployee[],
  hubIcao: string | null | undefined,
): readonly HiredEmployee[] => (parked_icao === hubIcao ? getHubMechanicsNotOnStrike(employees, hubIcao) : []);
