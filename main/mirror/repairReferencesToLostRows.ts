/**
 * Aircraft and employees that a damaged save has lost come back from the server, with new local ids. This file replaces the old
 * ids in the player's mission, and clears them in other rows. Hired crews' active missions are deleted instead, because the
 * server sends them again.
 */
import type { Database } from 'better-sqlite3';
import { readMissionCrewSnapshot, withSnapshot } from '../save/crewSnapshotInMission.ts';
import { persistMissionCrew, readLocalActiveMission } from '../save/storedMission.ts';
import { readAircraftLocalIds, readEmployeeLocalIds } from './localIdsOfAircraftAndStaff.ts';

/** To be called inside a transaction, when the save has a row for everything that the server lists. */
export const repairReferencesToLostRows = (db: Database): void => {
  repairPlayerMission(db);
  const isLost = (id: string, table: 'owned_aircraft' | 'hired_employees', key: string): string =>
    `${id} IS NOT NULL AND NOT EXISTS (SELECT 1 FROM ${table} AS known WHERE known.${key} = ${id})`;
  const crew = ['pilot_hired_id', 'copilot_hired_id'].map((id) => `(${isLost(id, 'hired_employees', 'hired_id')})`).join(' OR ');
  // A completed mission stays even if its crew is unknown, because the crew can have left the company since.
  db.exec(`
    DELETE FROM ai_missions WHERE ${isLost('aircraft_own_id', 'owned_aircraft', 'id')};
    DELETE FROM ai_missions WHERE status = 'ACTIVE' AND (${crew});
    UPDATE user_status SET assigned_aircraft_id = NULL WHERE ${isLost('assigned_aircraft_id', 'owned_aircraft', 'id')};
    UPDATE owned_aircraft SET assigned_mechanic_id = NULL WHERE ${isLost('assigned_mechanic_id', 'hired_employees', 'hired_id')};
  `);
};

/**
 * Replaces the old local ids in the player's own mission. The new ids are found by the server's ids, which the mission also
 * contains.
 */
const repairPlayerMission = (db: Database): void => {
  const mission = readLocalActiveMission(db);
  const crew = readMissionCrewSnapshot(mission);
  if (!mission || !crew?.aircraftInstanceId) return;
  const [fleet, staff] = [readAircraftLocalIds(db), readEmployeeLocalIds(db)];
  const aircraftLocalId = fleet.get(crew.aircraftInstanceId) ?? crew.aircraftLocalId;
  const now = {
    ...crew,
    aircraftLocalId,
    captainHiredId: staff.get(crew.captainInstanceId ?? '') ?? crew.captainHiredId,
    copilotHiredId: staff.get(crew.copilotInstanceId ?? '') ?? crew.copilotHiredId,
  };
  if (JSON.stringify(now) === JSON.stringify(crew)) return;
  persistMissionCrew(db, { ...withSnapshot(mission, now), selectedAircraftId: aircraftLocalId });
  db.prepare('UPDATE user_status SET assigned_aircraft_id = ? WHERE assigned_aircraft_id = ?').run(
    aircraftLocalId,
    crew.aircraftLocalId,
  );
};
