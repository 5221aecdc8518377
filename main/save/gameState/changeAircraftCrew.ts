/**
 * Changes who flies which aircraft. If the change concerns the crew of the player's mission, the server has to accept that crew
 * again.
 */
import type { Database } from 'better-sqlite3';
import { assertMissionCrewMutationAllowed } from '../crewLock.ts';
import { isGeneralCrewMission } from '../crewSnapshotInMission.ts';
import { markStoredMissionCrewSyncRequired, readLocalActiveMission } from '../storedMission.ts';

/** The local ids of the employee and the aircraft that the change concerns. */
interface CrewEdit {
  readonly hiredId?: number;
  readonly aircraftId?: number | null;
}

/** Runs `write` in a transaction. Throws when the crew can't be changed now, for example because it is flying. */
export const changeAircraftCrew = (db: Database, edit: CrewEdit, write: () => void): void => {
  const { hiredId, aircraftId } = edit;
  const run = db.transaction(() => {
    assertMissionCrewMutationAllowed(db, {
      targetAircraftIds: aircraftId == null ? [] : [aircraftId],
      employeeHiredIds: hiredId === undefined ? [] : [hiredId],
    });
    const affectsMission = localCrewEditAffectsActiveMission(db, edit);
    write();
    if (affectsMission) markStoredMissionCrewSyncRequired(db);
  });
  run.immediate();
};

const localCrewEditAffectsActiveMission = (db: Database, { hiredId, aircraftId }: CrewEdit): boolean => {
  const mission = readLocalActiveMission(db);
  if (!mission || !isGeneralCrewMission(mission)) return false;
  const { selectedAircraftId = null, copilotHiredId, crewSnapshot } = mission;
  if (aircraftId != null && aircraftId === selectedAircraftId) return true;
  if (hiredId === undefined) return false;
  if ([copilotHiredId, crewSnapshot?.captainHiredId, crewSnapshot?.copilotHiredId].includes(hiredId)) return true;
  const pilot = db.prepare("SELECT 1 FROM hired_employees WHERE hired_id = ? AND role = 'PILOT' AND assigned_aircraft_id = ?");
  return pilot.get(hiredId, selectedAircraftId) !== undefined;
};
