/** A server's employee in the words of the save. */
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import type { LocalIds } from './localIds.ts';
import type { MirrorFields } from './mirrorRows.ts';

/** A whole record, or what has changed of one. What is missing stays as it is. */
export type EmployeeReport = Pick<ServerEmployee, 'instance_id'> & Partial<ServerEmployee>;

/** Fails when he is to fly an aircraft that the save doesn't know. */
export const authoritativeEmployeeFields = (
  server: EmployeeReport,
  aircraftLocalByInstance: LocalIds,
): MirrorFields<'hired_employees'> => ({
  status: server.status,
  grade: server.grade,
  current_level: server.current_level,
  current_xp: server.current_xp,
  // Null means that the server doesn't know it, here and in the next one.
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

const seatOf = ({ assigned_aircraft_instance_id: instanceId }: EmployeeReport, aircraft: LocalIds) => {
  if (!instanceId) return instanceId === undefined ? undefined : null;
  const id = aircraft.get(instanceId);
  if (id === undefined) throw new Error(`MOVEMENT_PROJECTION_ASSIGNMENT_UNMAPPED:${instanceId}`);
  return id;
};
