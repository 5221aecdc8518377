/** Creates the tables of the mailbox, and defines which mails may be deleted. */
import type { Database } from 'better-sqlite3';
import { addMissingColumns } from './columns.ts';

const EMAILS_TABLE = `CREATE TABLE IF NOT EXISTS emails (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  type TEXT NOT NULL,
  from_name TEXT NOT NULL,
  subject TEXT NOT NULL,
  body TEXT NOT NULL,
  is_read INTEGER DEFAULT 0,
  auto_delete INTEGER DEFAULT 0,
  delete_trigger TEXT,
  related_icao TEXT,
  created_at TEXT NOT NULL
)`;

/** Remembers a deleted notice, because the next synchronisation would otherwise bring it back. */
export const REMEMBER_DELETED_NOTICES_TRIGGER = `remember_deleted_server_notice AFTER DELETE ON emails
    WHEN OLD.server_reward_mail_id IS NOT NULL AND COALESCE(OLD.attached_special_currency, 0) = 0
    BEGIN
      INSERT OR IGNORE INTO deleted_server_notices (campaign_id) VALUES (OLD.server_reward_mail_id);
    END`;

export const ensureEmailsSchema = (db: Database): void => {
  db.exec(EMAILS_TABLE);
  ensureRewardMailSchema(db);
};

/** Adds the columns and tables that only mails from the server need. */
const ensureRewardMailSchema = (db: Database): void => {
  addMissingColumns(db, 'emails', {
    server_reward_mail_id: 'TEXT',
    attached_special_currency: 'INTEGER',
    claimed_at: 'TEXT',
    server_mail_translations: 'TEXT',
  });
  db.exec(`
    CREATE UNIQUE INDEX IF NOT EXISTS idx_emails_server_reward ON emails (server_reward_mail_id);
    CREATE TABLE IF NOT EXISTS deleted_server_notices (campaign_id TEXT PRIMARY KEY);
    CREATE TRIGGER IF NOT EXISTS ${REMEMBER_DELETED_NOTICES_TRIGGER};
  `);
};

/** The SQL condition for mails that can be deleted: all but rewards that the player hasn't claimed yet. */
const mayBeDeleted = '(server_reward_mail_id IS NULL OR claimed_at IS NOT NULL OR attached_special_currency = 0)';

export const DELETE_EMAIL_SQL = `DELETE FROM emails WHERE id = ? AND ${mayBeDeleted}`;

export const CLEANUP_EMAIL_SQL = `DELETE FROM emails WHERE ${mayBeDeleted} AND (
  (auto_delete = 1 AND created_at < datetime('now', '-15 days'))
  OR (type = 'UNDERGROUND' AND created_at < datetime('now', '-1 day'))
)`;
