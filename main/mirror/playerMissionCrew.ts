/** Determines the crew of the player's mission: before the departure, these are the pilots who are assigned to its aircraft. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import {
  isGeneralCrewMission,
  isLocalId,
  markMissionCrewSyncRequired,
  readMissionCrewSnapshot,
  withSnapshot,
} from '../save/crewSnapshotInMission.ts';
import { persistMissionCrew, readStoredMissionCrewState } from '../save/storedMission.ts';

/**
 * The SELECT in `reconcileStoredMissionCrew` lists the same columns. A field added here must be
 * added there too, since the compiler doesn't compare the type with the SQL text.
 */
export type EmployeeAssignment = Pick<
  HiredEmployeeRow,
  'hired_id' | 'server_instance_id' | 'assigned_aircraft_id' | 'pilot_slot' | 'role' | 'status'
>;

type CrewConfirmation =
  | { readonly ok: true; readonly mission: ActiveMission }
  | {
      readonly ok: false;
      readonly code:
        | 'CREW_SNAPSHOT_RECOVERY_REQUIRED'
        | 'CREW_AIRCRAFT_MISSING'
        | 'CREW_AIRCRAFT_NOT_MIGRATED'
        | 'CREW_ASSIGNMENT_AMBIGUOUS'
        | 'CREW_EMPLOYEE_NOT_MIGRATED';
    };

/** Whether the stored progress shows that the flight has begun, even if the mission's phase says otherwise. */
export const missionCrewHasFlightEvidence = (progress: StoredMissionProgress | null): boolean => {
  // Without stored progress, all three parts are undefined and the result is false.
  const { settlementPrep, landingDetection, rewardTiming } = progress ?? {};
  // `Number.isFinite` doesn't convert its argument, so null, undefined and NaN don't count as
  // times.
  return (
    settlementPrep?.requested === true ||
    settlementPrep?.ready === true ||
    Boolean(settlementPrep?.blockedCode) ||
    [landingDetection?.flightStartAt, rewardTiming?.depGreenAt, rewardTiming?.completeBtnActivatedAt].some(Number.isFinite)
  );
};

/**
 * Works out the crew from the assignments only as long as nothing shows that the flight has begun.
 * After that, a confirmed snapshot is the only accepted source. Problems are returned as codes and
 * nothing is stored here, so the caller decides what happens to the save.
 */
export const reconcileMissionCrew = (
  mission: ActiveMission,
  phase: MissionPhase,
  aircraft: readonly Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>[],
  employees: readonly EmployeeAssignment[],
  progress: StoredMissionProgress | null,
): CrewConfirmation => {
  if (!isGeneralCrewMission(mission)) return { ok: true, mission };
  const known = readMissionCrewSnapshot(mission);
  // The assignments may have changed since the departure, so they are no longer consulted. If
  // captain 7 is in a locked, confirmed snapshot, he stays in the crew even when the staff list is
  // empty.
  if (known?.locked || phase !== 'IDLE') {
    return known?.state === 'CONFIRMED' ? { ok: true, mission } : { ok: false, code: 'CREW_SNAPSHOT_RECOVERY_REQUIRED' };
  }
  // The phase can still be 'IDLE' here. Working out the crew now could seat pilots who were
  // assigned after the flight began.
  if (missionCrewHasFlightEvidence(progress)) return { ok: false, code: 'CREW_SNAPSHOT_RECOVERY_REQUIRED' };

  const { selectedAircraftId: aircraftLocalId } = mission;
  if (!isLocalId(aircraftLocalId)) return { ok: false, code: 'CREW_AIRCRAFT_MISSING' };
  // An aircraft that isn't in the list and one without a server id end in the same error.
  const aircraftInstanceId = aircraft.find(({ id }) => id === aircraftLocalId)?.server_instance_id;
  if (!aircraftInstanceId) return { ok: false, code: 'CREW_AIRCRAFT_NOT_MIGRATED' };

  // A pilot on strike is passed over without an error: with captain 7 assigned and copilot 8 on
  // strike, the crew is captain 7 alone.
  const seated = employees.filter(
    ({ role, status, assigned_aircraft_id }) =>
      role === 'PILOT' && status === 'ASSIGNED' && assigned_aircraft_id === aircraftLocalId,
  );
  const captains = seated.filter(({ pilot_slot }) => pilot_slot === 'CAPTAIN');
  const copilots = seated.filter(({ pilot_slot }) => pilot_slot === 'COPILOT');
  // The snapshot has one place per seat. Taking the first of two captains would make the crew
  // depend on the order of the rows.
  if (captains.length > 1 || copilots.length > 1) return { ok: false, code: 'CREW_ASSIGNMENT_AMBIGUOUS' };
  // Only occupied seats need a server id. An empty seat is valid, because the player may fly
  // alone.
  if ([...captains, ...copilots].some(({ server_instance_id }) => !server_instance_id)) {
    return { ok: false, code: 'CREW_EMPLOYEE_NOT_MIGRATED' };
  }
  return {
    ok: true,
    mission: withSnapshot(mission, {
      version: 1,
      state: 'CONFIRMED',
      locked: false,
      aircraftLocalId,
      aircraftInstanceId,
      captainHiredId: captains[0]?.hired_id ?? null,
      copilotHiredId: copilots[0]?.hired_id ?? null,
      captainInstanceId: captains[0]?.server_instance_id ?? null,
      copilotInstanceId: copilots[0]?.server_instance_id ?? null,
    }),
  };
};

/**
 * Stores which pilots fly the player's mission, or that this isn't certain yet. If `serverEmployees` is given, it must be the
 * whole staff on the server: nobody else can be in the crew.
 */
export const reconcileStoredMissionCrew = (db: Database, serverEmployees?: readonly { readonly instance_id: string }[]): void => {
  const { mission, phase, progress } = readStoredMissionCrewState(db);
  if (!mission || !isGeneralCrewMission(mission)) return;
  const aircraft = db
    .prepare<[], Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>>('SELECT id, server_instance_id FROM owned_aircraft')
    .all();
  const employees = db
    .prepare<[], EmployeeAssignment>(
      'SELECT hired_id, server_instance_id, assigned_aircraft_id, pilot_slot, role, status FROM hired_employees',
    )
    .all();
  // A missing list and an empty one differ: without a list the whole local staff is considered,
  // with an empty one nobody is.
  const known = new Set(serverEmployees?.map(({ instance_id }) => instance_id));
  const staff = serverEmployees ? employees.filter(({ server_instance_id }) => known.has(server_instance_id ?? '')) : employees;

  const confirmed = reconcileMissionCrew(mission, phase, aircraft, staff, progress);
  // When recovery is required, the stored mission stays untouched, because the flight may have
  // begun and its snapshot can't be worked out again. The other codes arise only before the
  // flight, so the mission can be marked for another attempt.
  if (confirmed.ok) persistMissionCrew(db, confirmed.mission);
  else if (confirmed.code !== 'CREW_SNAPSHOT_RECOVERY_REQUIRED') persistMissionCrew(db, markMissionCrewSyncRequired(mission));
};

/** Whether it isn't certain yet which pilots fly the player's mission. Until it is, the mission can't depart. */
export const isStoredCrewUnconfirmed = (db: Database): boolean => {
  const { mission, phase } = readStoredMissionCrewState(db);
  // Once the phase has left 'IDLE', the result is false whatever the snapshot says.
  return phase === 'IDLE' && isGeneralCrewMission(mission) && readMissionCrewSnapshot(mission)?.state === 'SYNC_REQUIRED';
};
