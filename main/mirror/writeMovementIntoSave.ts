/** Writes what the server says about aircraft, employees, the player and the company into the save. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type {
  AircraftOrEmployeeLocation,
  PartialServerAircraft,
  ServerCompany,
  ServerMovement,
} from '../../rules/records/server/company.ts';
import type { ServerMs } from '../../rules/times.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import { findAircraftByInstanceId } from '../save/gameState/fleet.ts';
import { readPlayerAircraftId } from '../save/playersCurrentAircraft.ts';
import { recordFerryToNextMission } from '../save/storedAutonomousFlights.ts';
import { type AiMissionEndServices, type EndedAiMission, endAiMission } from './aiMissionEnd.ts';
import { aircraftMovementFields } from './aircraftFields.ts';
import { authoritativeEmployeeFields, type PartialServerEmployee } from './employeeFields.ts';
import { finishReservedAiHubReturnAtHub } from './endFulfilledHubReturnOrder.ts';
import { readAircraftLocalIds, readEmployeeLocalIds } from './localIdsOfAircraftAndStaff.ts';
import { applyMirrorRow, type ColumnsToWrite } from './mirrorRows.ts';
import { companyFields } from './playerRowFromServer.ts';

/** The changes to write into the save, in this order. If two of them set the same column, the later one counts. */
export interface MovementCommitInput extends AiMissionEndServices {
  readonly userFields?: ColumnsToWrite<'user_status'> | undefined;
  readonly company?: ServerCompany | undefined;
  readonly movement?: ServerMovement | null | undefined;
  readonly aircraft?: readonly PartialServerAircraft[] | undefined;
  readonly employees?: readonly PartialServerEmployee[] | undefined;
  readonly aircraftPatches?: readonly { readonly id: number; readonly fields: ColumnsToWrite<'owned_aircraft'> }[];
  readonly endedSessions?: readonly EndedAiMission[];
  /** Called when an aircraft that the player has ordered back to the hub has ended its mission there. */
  readonly onReservedHubReturn?: (aircraft: OwnedAircraftRow, sessionId: string) => void;
}

/** Writes everything or nothing. Throws when an aircraft or employee has no row. `now` is in milliseconds since the epoch. */
export const commitMovementProjection = (db: Database, input: MovementCommitInput, now: ServerMs): void =>
  db.transaction(() => {
    // The aircraft's old state is read first, because `movement` may overwrite it below.
    const fleet = (input.aircraft ?? []).map((server) => ({ server, local: readAircraft(db, server.instance_id) }));
    const playerAircraft = readPlayerAircraftId(db);

    if (input.userFields) applyMirrorRow(db, 'user_status', 1, input.userFields);
    if (input.company) {
      applyMirrorRow(db, 'user_status', 1, companyFields(input.company));
      setHub(db, input.company.hub?.icao ?? null);
    }
    if (input.movement) writeMovement(db, input.movement);
    for (const { server, local } of fleet) {
      recordFerryToNextMission(db, server, local, now);
      const stored = { ...local, user_assigned: local.id === playerAircraft };
      applyMirrorRow(db, 'owned_aircraft', local.id, aircraftMovementFields(server, stored));
    }
    if (input.employees?.length) writeEmployees(db, input.employees);
    for (const { id, fields } of input.aircraftPatches ?? []) applyMirrorRow(db, 'owned_aircraft', id, fields);
    for (const session of input.endedSessions ?? []) {
      const returning = endAiMission(db, session, now, input);
      if (returning) finishReturn(db, returning, session.sessionId, input);
    }
  })();

const readAircraft = (db: Database, instanceId: string): OwnedAircraftRow => {
  const row = findAircraftByInstanceId(db, instanceId);
  if (!row) throw new Error(`MOVEMENT_PROJECTION_AIRCRAFT_UNMAPPED:${instanceId}`);
  return row;
};

/** Stores the company's only hub, and deletes any other. Null means that the company has no hub. */
export const setHub = (db: Database, icao: string | null): void => {
  db.prepare('DELETE FROM hubs WHERE icao IS NOT ?').run(icao);
  if (icao) db.prepare('INSERT OR IGNORE INTO hubs (icao) VALUES (?)').run(icao);
};

/** Stores where the player, the aircraft and the employees are. Travel doesn't change where employees work (`assigned_icao`). */
const writeMovement = (db: Database, { user, aircraft, employees }: ServerMovement): void => {
  /** Returns the server's ids of those that the save lacks. */
  const writeLocations = (column: string, moved: readonly AircraftOrEmployeeLocation[]): string => {
    const move = db.prepare(`UPDATE ${column} = @location_icao WHERE server_instance_id = @instance_id`);
    return moved.flatMap((place) => (move.run(place).changes === 0 ? place.instance_id : [])).join(',');
  };
  if (user) applyMirrorRow(db, 'user_status', 1, { current_airport_icao: user.current_airport_icao });
  const unmappedAircraft = writeLocations('owned_aircraft SET parked_icao', aircraft);
  const unmappedEmployees = writeLocations('hired_employees SET location_icao', employees);
  if (unmappedAircraft || unmappedEmployees) {
    throw new Error(`MOVEMENT_PROJECTION_UNMAPPED:aircraft=${unmappedAircraft};employees=${unmappedEmployees}`);
  }
};

const writeEmployees = (db: Database, employees: readonly PartialServerEmployee[]): void => {
  const [staff, fleet] = [readEmployeeLocalIds(db), readAircraftLocalIds(db)];
  for (const employee of employees) {
    const id = staff.get(employee.instance_id);
    if (id === undefined) throw new Error(`MOVEMENT_PROJECTION_EMPLOYEE_UNMAPPED:${employee.instance_id}`);
    applyMirrorRow(db, 'hired_employees', id, authoritativeEmployeeFields(employee, fleet));
  }
};

const finishReturn = (db: Database, aircraft: OwnedAircraftRow, sessionId: string, input: MovementCommitInput): void => {
  const hub = readMainHub(db);
  const server = input.aircraft?.find(({ instance_id }) => instance_id === aircraft.server_instance_id);
  if (hub) finishReservedAiHubReturnAtHub(db, aircraft.id, hub, server, () => input.onReservedHubReturn?.(aircraft, sessionId));
};
