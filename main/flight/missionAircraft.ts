/** Reads from the save which id the server has for the aircraft of a mission, and whether the aircraft is leased. */
import type { Database } from 'better-sqlite3';

interface MissionAircraft {
  /** The server's id of the aircraft. Null when the aircraft isn't in the save, or when the server doesn't know the aircraft. */
  readonly instanceId: string | null;
  readonly isLeased: boolean;
  /** Whether the company has the aircraft, be it bought or leased. */
  readonly isOwned: boolean;
}

const nobody: MissionAircraft = { instanceId: null, isLeased: false, isOwned: false };

export const readMissionAircraft = (db: Database, localId: number | undefined): MissionAircraft => {
  if (localId === undefined) return nobody;
  const row = db
    .prepare<[number], { server_instance_id: string | null; lease_due_at: string | null }>(
      'SELECT server_instance_id, lease_due_at FROM owned_aircraft WHERE id = ?',
    )
    .get(localId);
  return row ? { instanceId: row.server_instance_id || null, isLeased: Boolean(row.lease_due_at), isOwned: true } : nobody;
};
