/** An aircraft leaves the company: sold, returned, or taken back by its owner. */
import type { Database } from 'better-sqlite3';
import {
  type LeaseReturnMetadata,
  type LeaseReturnNotice,
  projectLeaseReturnNotification,
  resolveLeaseReturnNotice,
} from '../save/mailbox/leaseReturnMail.ts';
import type { JapaneseName } from '../save/mailbox/mailSenders.ts';

/** Its crew stays, without work. */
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

/** The server's account of a return that the player didn't ask for. */
interface LeaseReturnEvent {
  readonly id: number | null;
  readonly metadata: LeaseReturnMetadata;
  readonly japaneseName: JapaneseName;
}

/** Gives what the player has to be told, once for each event. The caller tells him when everything is stored. */
export const applyLeaseReturnMirror = (db: Database, instanceId: string, event?: LeaseReturnEvent): LeaseReturnNotice | null =>
  db.transaction(() => {
    const notice = event ? resolveLeaseReturnNotice(db, event.id, instanceId, event.metadata) : null;
    const id = db.prepare<[string], number>('SELECT id FROM owned_aircraft WHERE server_instance_id = ?').pluck().get(instanceId);
    if (id !== undefined) removeAircraft(db, id);
    return notice && event && projectLeaseReturnNotification(db, notice, event.japaneseName) ? notice : null;
  })();
