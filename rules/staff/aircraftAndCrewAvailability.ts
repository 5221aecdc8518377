/** Finds which aircraft and employees are busy: locked by the player's mission, in the air, or waiting for maintenance. */
import { aircraftMaintenanceStatus } from '../fleet/maintenanceInterval.ts';
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { CockpitSeat, HiredEmployee } from '../records/staff.ts';

type CrewedMission = Pick<ActiveMission, 'selectedAircraftId' | 'isCheckRide' | 'crewSnapshot'>;
type CrewMember = Pick<HiredEmployee, 'hired_id' | 'assigned_aircraft_id'>;

/**
 * Whether the aircraft's crew can't be changed. A mission locks the crew as soon as it is accepted, but a check ride only once it
 * has begun.
 */
export const isAircraftCrewLocked = (aircraftId: number, mission: CrewedMission | null, phase: MissionPhase): boolean =>
  mission !== null &&
  mission.selectedAircraftId === aircraftId &&
  phase !== 'COMPLETED' &&
  !(mission.isCheckRide && phase === 'IDLE');

/**
 * Whether the employee can't be moved to another seat. Pilots who departed with the mission stay locked, even if the save now
 * shows them elsewhere.
 */
export const isEmployeeCrewLocked = (employee: CrewMember, mission: CrewedMission | null, phase: MissionPhase): boolean => {
  const aircraftId = mission?.selectedAircraftId ?? null;
  if (aircraftId === null || !isAircraftCrewLocked(aircraftId, mission, phase)) return false;
  const crew = mission?.crewSnapshot;
  return (
    employee.assigned_aircraft_id === aircraftId ||
    employee.hired_id === crew?.captainHiredId ||
    employee.hired_id === crew?.copilotHiredId
  );
};

export const isEmployeeGeneralCrewLocked = (employee: CrewMember, mission: CrewedMission | null, phase: MissionPhase): boolean =>
  !mission?.isCheckRide && isEmployeeCrewLocked(employee, mission, phase);

/**
 * Whether the aircraft counts as being in the air. The player's aircraft already does in phase "AT_DEPARTURE", while it is still
 * parked.
 */
export const isAircraftOnAir = (
  aircraft: Pick<OwnedAircraftRow, 'id' | 'ai_status'>,
  mission: Pick<ActiveMission, 'selectedAircraftId'> | null,
  phase: MissionPhase,
): boolean =>
  (mission?.selectedAircraftId === aircraft.id && phase !== 'COMPLETED' && phase !== 'IDLE') ||
  aircraft.ai_status === 'ON_MISSION_AI' ||
  aircraft.ai_status === 'TRANSIT';

export const isMaintenanceStartAiState = (aiStatus: string): boolean => aiStatus === 'AWAITING_APPROVAL' || aiStatus === 'IDLE';

type MaintainedAircraft = Parameters<typeof aircraftMaintenanceStatus>[0] &
  Pick<OwnedAircraftRow, 'id' | 'ai_status' | 'status' | 'hub_move_reserved' | 'hub_move_eta'>;

export const hasMaintenanceWaitingAircraft = (
  fleet: readonly MaintainedAircraft[],
  employees: Parameters<typeof aircraftMaintenanceStatus>[1],
  hubIcao: string | null,
  mission: Pick<ActiveMission, 'selectedAircraftId'> | null = null,
  phase: MissionPhase = 'IDLE',
): boolean =>
  fleet.some(
    (aircraft) =>
      isMaintenanceStartAiState(aircraft.ai_status) &&
      !isAircraftOnAir(aircraft, mission, phase) &&
      !aircraft.hub_move_reserved &&
      !aircraft.hub_move_eta &&
      !['미션중', 'FERRY', 'DELIVERY', '정비중'].includes(aircraft.status) &&
      aircraftMaintenanceStatus(aircraft, employees, hubIcao).overdue,
  );

type Pilot = Pick<HiredEmployee, 'role' | 'assigned_aircraft_id' | 'pilot_slot'>;

export const findPilotInSeat = <Employee extends Pilot>(
  employees: readonly Employee[],
  aircraftId: number,
  seat: CockpitSeat,
): Employee | undefined =>
  employees.find(
    ({ role, assigned_aircraft_id, pilot_slot }) =>
      role === 'PILOT' && assigned_aircraft_id === aircraftId && pilot_slot === seat,
  );

type CrewedAircraft = Pick<OwnedAircraftRow, 'id' | 'crew_required'>;

/** Whether the aircraft needs a copilot, and has none. */
export const lacksCopilot = ({ id, crew_required }: CrewedAircraft, employees: readonly Pilot[]): boolean =>
  crew_required === 2 && !findPilotInSeat(employees, id, 'COPILOT');

/** Whether the aircraft has every pilot that it needs for autonomous missions. */
export const hasAssignedDispatchCrew = (
  aircraft: CrewedAircraft,
  employees: readonly (Pilot & Pick<HiredEmployee, 'status'>)[],
): boolean => {
  const assigned = employees.filter(({ status }) => status === 'ASSIGNED');
  return findPilotInSeat(assigned, aircraft.id, 'CAPTAIN') !== undefined && !lacksCopilot(aircraft, assigned);
};
