/** Translates what the server says about an employee into the columns of the save. */
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import type { LocalIdsByServerId } from './localIdsOfAircraftAndStaff.ts';
import type { ColumnsToWrite } from './mirrorRows.ts';

/** The server's data about an employee. Fields that are missing here stay as they are in the save. */
export type PartialServerEmployee = Pick<ServerEmployee, 'instance_id'> & Partial<ServerEmployee>;

/** Returns the columns that the server decides. Throws when the employee is assigned to an aircraft that the save lacks. */
export const authoritativeEmployeeFields = (
  server: PartialServerEmployee,
  aircraftLocalByInstance: LocalIdsByServerId,
): ColumnsToWrite<'hired_employees'> => ({
  status: server.status,
  grade: server.grade,
  current_level: server.current_level,
  current_xp: server.current_xp,
  // If the server doesn't know the rating or the location, it sends null, and the save keeps its own.
  current_rating: server.current_rating ?? undefined,
  location_icao: server.location_icao ?? undefined,
  dup_cards: server.dup_cards,
  enhancement_tier: server.enhancement_tier,
  bonus_skill_id: server.bonus_skill_id,
  skill_reroll_count: server.skill_reroll_count === null ? 0 : server.skill_reroll_count,
  swap_slot_skill_id: server.swap_slot_skill_id,
  swap_slot_original_skill_id: server.swap_slot_original_skill_id,
  assigned_icao: server.assigned_icao,
  pilot_slot: server.pilot_slot,
  assigned_aircraft_id: seatOf(server, aircraftLocalByInstance),
});

const seatOf = ({ assigned_aircraft_instance_id: instanceId }: PartialServerEmployee, aircraft: LocalIdsByServerId) => {
  if (!instanceId) return instanceId === undefined ? undefined : null;
  const id = aircraft.get(instanceId);
  if (id === undefined) throw new Error(`MOVEMENT_PROJECTION_ASSIGNMENT_UNMAPPED:${instanceId}`);
  return id;
};
