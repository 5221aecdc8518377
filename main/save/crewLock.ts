/** Refuses crew changes that concern a flight under way, or one that is about to begin. */
import type { Database } from 'better-sqlite3';
import { isDispatchCrewLocked } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { type AircraftAndStaffOfCrewChange, type CrewMember, crewMutationBlocked } from './crewSnapshotInMission.ts';
import { readStoredMissionCrewState } from './storedMission.ts';

/**
 * Throws "CREW_LOCKED" or "CREW_IN_FLIGHT" when the crew can't be changed now. A hired crew is locked from the player's approval
 * of its departure until take-off. With `aiStart`, the change is the take-off itself, which only has to wait for the countdown
 * after the approval.
 */
export const assertMissionCrewMutationAllowed = (db: Database, mutation: AircraftAndStaffOfCrewChange, aiStart = false): void => {
  const { targetAircraftIds = [], employeeHiredIds = [] } = mutation;
  const { mission, phase } = readStoredMissionCrewState(db);
  const employees = db.prepare<[], CrewMember>('SELECT hired_id, role, assigned_aircraft_id FROM hired_employees').all();
  if (crewMutationBlocked(mission, phase, employees, mutation)) throw new Error('CREW_LOCKED');

  const flight = db.prepare("SELECT 1 FROM ai_missions WHERE status = 'ACTIVE' AND ? IN (pilot_hired_id, copilot_hired_id)");
  if (employeeHiredIds.some((id) => flight.get(id))) throw new Error('CREW_IN_FLIGHT');

  const theirAircraft = employees
    .filter(({ hired_id }) => employeeHiredIds.includes(hired_id))
    .flatMap(({ assigned_aircraft_id: id }) => (id === null ? [] : [id]));
  const stateOf = db.prepare<[number], Pick<OwnedAircraftRow, 'ai_status' | 'dispatch_countdown_until'>>(
    'SELECT ai_status, dispatch_countdown_until FROM owned_aircraft WHERE id = ?',
  );
  for (const id of new Set([...targetAircraftIds, ...theirAircraft])) {
    const aircraft = stateOf.get(id);
    if (!aircraft) continue;
    const isLocked = aiStart ? aircraft.ai_status === 'DISPATCH_COUNTDOWN' : isDispatchCrewLocked(aircraft);
    if (isLocked) throw new Error('CREW_LOCKED');
  }
};
