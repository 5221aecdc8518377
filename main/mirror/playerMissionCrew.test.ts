/*
 * Checks `reconcileMissionCrew` on plain objects, without a save. `confirm` supplies defaults that
 * describe a mission before its departure with one assigned captain, and each case overrides only
 * what it is about. The first table expects a crew, the second an error code.
 */
import { expect, test } from 'vitest';
import type { ActiveMission, CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { type EmployeeAssignment, reconcileMissionCrew } from './playerMissionCrew.ts';

/**
 * Has no `crewSnapshot`, so by default the crew must be worked out from the staff.
 */
const mission = { id: 'm', token: 'offer', selectedAircraftId: 1 } as ActiveMission;
/**
 * The server id follows from the local one: 7 gives 'p7', as `confirmed` expects for the captain.
 */
const seated = (hired_id: number, pilot_slot: EmployeeAssignment['pilot_slot'], changes: Partial<EmployeeAssignment> = {}) =>
  ({
    hired_id,
    server_instance_id: `p${hired_id}`,
    assigned_aircraft_id: 1,
    pilot_slot,
    role: 'PILOT',
    status: 'ASSIGNED',
    ...changes,
  }) as const;
const confirmed: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: false,
  aircraftLocalId: 1,
  aircraftInstanceId: 'a',
  captainHiredId: 7,
  captainInstanceId: 'p7',
  copilotHiredId: null,
  copilotInstanceId: null,
};

interface Case {
  readonly mission?: Partial<ActiveMission>;
  readonly phase?: MissionPhase;
  readonly staff?: readonly EmployeeAssignment[];
  readonly progress?: StoredMissionProgress;
  /**
   * Null means that the aircraft has no server id yet. Unlike undefined, it isn't replaced by the
   * default 'a' in `confirm`.
   */
  readonly instance?: string | null;
}
const confirm = ({ mission: changes, phase = 'IDLE', staff = [seated(7, 'CAPTAIN')], progress, instance = 'a' }: Case) =>
  reconcileMissionCrew({ ...mission, ...changes }, phase, [{ id: 1, server_instance_id: instance }], staff, progress ?? null);

test.each<[string, Case, Partial<CrewSnapshot> | undefined]>([
  ['the pilots who are assigned to its aircraft', {}, confirmed],
  ['nobody when the player flies alone', { staff: [] }, { ...confirmed, captainHiredId: null, captainInstanceId: null }],
  ['no pilots who are on strike', { staff: [seated(7, 'CAPTAIN'), seated(8, 'COPILOT', { status: 'STRIKE' })] }, confirmed],
  [
    'the pilots who have departed, even if others are assigned now',
    { mission: { crewSnapshot: { ...confirmed, locked: true } }, staff: [] },
    { captainHiredId: 7 },
  ],
  ['nobody on a check ride', { mission: { isCheckRide: true } }, undefined],
])("the crew of the player's mission is determined from the save (the crew contains %s)", (_, wish, expected) => {
  const result = confirm(wish);
  // On an error, the left side is false, which equals neither undefined nor a snapshot. So an
  // unexpected error also fails the check ride case.
  expect(result.ok && result.mission.crewSnapshot).toEqual(expected && expect.objectContaining(expected));
});

// The first two cases reach the same code in different ways: by the phase alone, and by progress
// that contradicts the phase 'IDLE'.
test.each<[string, Case]>([
  ['CREW_SNAPSHOT_RECOVERY_REQUIRED', { phase: 'IN_FLIGHT' }],
  ['CREW_SNAPSHOT_RECOVERY_REQUIRED', { progress: { settlementPrep: { requested: true } } }],
  ['CREW_AIRCRAFT_MISSING', { mission: { selectedAircraftId: undefined } }],
  ['CREW_AIRCRAFT_NOT_MIGRATED', { instance: null }],
  ['CREW_ASSIGNMENT_AMBIGUOUS', { staff: [seated(7, 'CAPTAIN'), seated(8, 'CAPTAIN')] }],
  ['CREW_EMPLOYEE_NOT_MIGRATED', { staff: [seated(7, 'CAPTAIN', { server_instance_id: null })] }],
])("if the crew of the player's mission is uncertain, the result is the error %s (case %#)", (code, wish) =>
  expect(confirm(wish)).toEqual({ ok: false, code }),
);
