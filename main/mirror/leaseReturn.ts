/** Removes an aircraft from the save after it was sold, returned, or taken back by its owner. */
import type { Database } from 'better-sqlite3';
import type { FindJapaneseName } from '../save/mailbox/mailSenderNames.ts';
import {
  type LeaseReturnMetadata,
  type LeaseReturnNotice,
  projectLeaseReturnNotification,
  resolveLeaseReturnNotice,
} from '../save/mailbox/writeLeaseReturnMail.ts';

/** The crew stays in the company, without an aircraft. */
export const removeAircraft = (db: Database, aircraftId: number): void => {
  for (const statement of [
    'UPDATE user_status SET assigned_aircraft_id = NULL WHERE assigned_aircraft_id = ?',
    `UPDATE hired_employees SET assigned_aircraft_id = NULL, pilot_slot = NULL, status = 'UNASSIGNED'
     WHERE assigned_aircraft_id = ?`,
    'DELETE FROM ai_missions WHERE aircraft_own_id = ?',
    'DELETE FROM owned_aircraft WHERE id = ?',
  ]) {
    db.prepare(statement).run(aircraftId);
  }
};

/** What the server says about a return that the player didn't ask for. */
interface LeaseReturnEvent {
  readonly id: number | null;
  readonly metadata: LeaseReturnMetadata;
  readonly japaneseName: FindJapaneseName;
}

/** Removes the aircraft. Returns the notice to show once everything is stored, or null when there is nothing new to tell. */
export const applyLeaseReturnMirror = (db: Database, instanceId: string, event?: LeaseReturnEvent): LeaseReturnNotice | null =>
  db.transaction(() => {
    const notice = event ? resolveLeaseReturnNotice(db, event.id, instanceId, event.metadata) : null;
    const id = db.prepare<[string], number>('SELECT id FROM owned_aircraft WHERE server_instance_id = ?').pluck().get(instanceId);
    if (id !== undefined) removeAircraft(db, id);
    return notice && event && projectLeaseReturnNotification(db, notice, event.japaneseName) ? notice : null;
  })();
