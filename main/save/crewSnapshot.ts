/** Who flies the player's mission, as it is kept with the mission itself. */
import type { ActiveMission, CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';

/** Check rides and competitive contracts have no crew of the company. */
export const isGeneralCrewMission = (mission: ActiveMission | null): boolean =>
  mission !== null && !mission.isCheckRide && !mission.isCompetitive && !mission.competitiveContractId;

export const isLocalId = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;
const isInstanceId = (value: unknown): boolean => typeof value === 'string' && value !== '';
const localIdOrNull = (value: unknown): number | null => (isLocalId(value) ? value : null);

/** Null unless every field is there and fits the others. */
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

/** The crew has to be confirmed again before the mission departs. */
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

/** The mission names the same people as its snapshot. */
export const withSnapshot = (mission: ActiveMission, crewSnapshot: CrewSnapshot): ActiveMission => ({
  ...mission,
  crewSnapshot,
  captainHiredId: crewSnapshot.captainHiredId,
  copilotHiredId: crewSnapshot.copilotHiredId,
});

/** What a change of the crews touches. Local ids. */
export interface CrewMutation {
  readonly targetAircraftIds?: readonly number[];
  readonly employeeHiredIds?: readonly number[];
}

export type CrewMember = Pick<HiredEmployeeRow, 'hired_id' | 'role' | 'assigned_aircraft_id'>;

/** A mission holds its aircraft and its pilots until it is completed. A check ride holds nobody. */
export const crewMutationBlocked = (
  mission: ActiveMission | null,
  phase: MissionPhase,
  employees: readonly CrewMember[],
  { targetAircraftIds = [], employeeHiredIds = [] }: CrewMutation,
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
