/** Reads and checks the crew that is stored with the player's mission. */
import type { ActiveMission, CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';

/** Whether the company's crew flies the mission. It doesn't fly check rides and competitive contracts. */
export const isGeneralCrewMission = (mission: ActiveMission | null): boolean =>
  mission !== null && !mission.isCheckRide && !mission.isCompetitive && !mission.competitiveContractId;

export const isLocalId = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;
const isInstanceId = (value: unknown): boolean => typeof value === 'string' && value !== '';
const localIdOrNull = (value: unknown): number | null => (isLocalId(value) ? value : null);

/** Returns the crew that is stored with the mission, or null when one of its fields is missing or contradicts another. */
export const readMissionCrewSnapshot = (mission: ActiveMission | null): CrewSnapshot | null => {
  const crew = mission?.crewSnapshot;
  const isWhole =
    crew?.version === 1 &&
    (crew.state === 'CONFIRMED' || crew.state === 'SYNC_REQUIRED') &&
    typeof crew.locked === 'boolean' &&
    isLocalId(crew.aircraftLocalId) &&
    [crew.captainHiredId, crew.copilotHiredId].every((id) => id === null || isLocalId(id)) &&
    [crew.aircraftInstanceId, crew.captainInstanceId, crew.copilotInstanceId].every((id) => id === null || isInstanceId(id));
  if (!isWhole) return null;
  const isKnownToServer =
    crew.aircraftInstanceId !== null &&
    (crew.captainHiredId === null) === (crew.captainInstanceId === null) &&
    (crew.copilotHiredId === null) === (crew.copilotInstanceId === null);
  return crew.state === 'SYNC_REQUIRED' || isKnownToServer ? crew : null;
};

/** Marks the crew as unconfirmed: the server has to accept the crew again before the mission departs. */
export const markMissionCrewSyncRequired = (mission: ActiveMission): ActiveMission => {
  if (!isGeneralCrewMission(mission) || !isLocalId(mission.selectedAircraftId)) return mission;
  const known = readMissionCrewSnapshot(mission) ?? {
    version: 1,
    locked: false,
    aircraftLocalId: mission.selectedAircraftId,
    aircraftInstanceId: null,
    captainHiredId: localIdOrNull(mission.captainHiredId),
    copilotHiredId: localIdOrNull(mission.copilotHiredId),
    captainInstanceId: null,
    copilotInstanceId: null,
  };
  return withSnapshot(mission, { ...known, state: 'SYNC_REQUIRED' });
};

/** Returns the mission with this crew snapshot. The mission's own fields for the pilots are set to the same pilots. */
export const withSnapshot = (mission: ActiveMission, crewSnapshot: CrewSnapshot): ActiveMission => ({
  ...mission,
  crewSnapshot,
  captainHiredId: crewSnapshot.captainHiredId,
  copilotHiredId: crewSnapshot.copilotHiredId,
});

/** The local ids of the aircraft and employees that a crew change concerns. */
export interface AircraftAndStaffOfCrewChange {
  readonly targetAircraftIds?: readonly number[];
  readonly employeeHiredIds?: readonly number[];
}

export type CrewMember = Pick<HiredEmployeeRow, 'hired_id' | 'role' | 'assigned_aircraft_id'>;

/**
 * Whether the player's mission forbids the change. The mission's aircraft and pilots are locked until the mission is completed,
 * except on a check ride.
 */
export const crewMutationBlocked = (
  mission: ActiveMission | null,
  phase: MissionPhase,
  employees: readonly CrewMember[],
  { targetAircraftIds = [], employeeHiredIds = [] }: AircraftAndStaffOfCrewChange,
): boolean => {
  if (!mission || mission.isCheckRide || phase === 'COMPLETED') return false;
  const aircraftId = localIdOrNull(mission.selectedAircraftId);
  if (aircraftId !== null && targetAircraftIds.includes(aircraftId)) return true;
  return employeeHiredIds.some((id) => isPilotOfMission(mission, id) || fliesAircraft(employees, id, aircraftId));
};

const isPilotOfMission = (mission: ActiveMission, hiredId: number): boolean => {
  const crew = readMissionCrewSnapshot(mission);
  return (
    hiredId === (crew?.captainHiredId ?? mission.captainHiredId) || hiredId === (crew?.copilotHiredId ?? mission.copilotHiredId)
  );
};

const fliesAircraft = (employees: readonly CrewMember[], hiredId: number, aircraftId: number | null): boolean =>
  aircraftId !== null &&
  employees.some(
    (employee) => employee.hired_id === hiredId && employee.role === 'PILOT' && employee.assigned_aircraft_id === aircraftId,
  );
