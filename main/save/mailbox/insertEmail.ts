/** Stores mails that the program writes itself, and finds them by their key. */
import type { Database, RunResult } from 'better-sqlite3';
import type { NewEmail } from '../../../bridge/emails.ts';

/** Without `created_at`, the mail gets the current time. Call `findEmail` first if the mail must exist only once. */
export const insertEmail = (db: Database, mail: NewEmail & { readonly created_at?: string }): RunResult =>
  db
    .prepare(
      `INSERT INTO emails (type, from_name, subject, body, auto_delete, delete_trigger, related_icao, created_at)
       VALUES (@type, @from_name, @subject, @body, @auto_delete, @delete_trigger, @related_icao, @created_at)`,
    )
    .run({
      type: mail.type,
      from_name: mail.from_name,
      subject: mail.subject,
      body: mail.body,
      auto_delete: mail.auto_delete ?? 0,
      delete_trigger: mail.delete_trigger ?? null,
      related_icao: mail.related_icao ?? null,
      created_at: mail.created_at ?? new Date().toISOString(),
    });

/** Returns the id of the mail that was stored under this key. */
export const findEmail = (db: Database, deleteTrigger: string): number | undefined =>
  db.prepare<[string], number>('SELECT id FROM emails WHERE delete_trigger = ?').pluck().get(deleteTrigger);
