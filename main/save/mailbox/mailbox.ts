/** Answers the page's calls about the in-game mailbox, and writes the program's own mails into it. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import { decodeSqlText } from '../../../reference/databaseTextDecoding.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { EmailRow } from '../../../rules/records/mail.ts';
import type { PushToWindow } from '../../handlers.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';
import { DELETE_EMAIL_SQL } from '../schema/emails.ts';
import { writeDeliveryMail, writeHubReturnMail } from './aircraftMails.ts';
import { ensureCheckRideEmails } from './checkRideMails.ts';
import { findEmail, insertEmail } from './insertEmail.ts';
import type { FindJapaneseName } from './mailSenderNames.ts';
import { readMailLanguage } from './mailTexts.ts';
import { localizeServerEmails } from './storedServerMails.ts';

interface MailboxServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly reference: Pick<ReferenceQueries, 'getMasterEmployeesDb'>;
  readonly pushToWindow: PushToWindow;
}

export interface Mailbox {
  /** To be called after a mail was added, so that the page loads its list again. */
  notifyEmailAdded(): void;
  /** Returns the employee's Japanese name, or null when the catalogue has none. */
  readonly emailEmployeeJapaneseName: FindJapaneseName;
  /**
   * Writes the mail, or returns false when it exists already. The caller has to call `notifyEmailAdded` after its own
   * transaction.
   */
  ensureAircraftHubReturnEmail(instanceId: string, eventId: string, hubIcao: string): boolean;
  /**
   * Writes the mail unless it exists already. Returns false when that isn't possible yet, and the caller has to try again later.
   * Never throws.
   */
  ensureAircraftAcquiredEmail(instanceId: string): boolean;
  readonly handlers: Pick<
    PageCallHandlers,
    | 'emails:get-all'
    | 'emails:add'
    | 'emails:ensure-check-ride'
    | 'emails:mark-read'
    | 'emails:delete'
    | 'emails:get-unread-count'
  >;
}

// Sorts by `julianday`, because the database and the program write times in different formats.
const EMAILS_NEWEST_FIRST_SQL = 'SELECT * FROM emails ORDER BY julianday(created_at) DESC, id DESC';

export const createMailbox = ({ save, reference, pushToWindow }: MailboxServices): Mailbox => {
  const { getGameStateDb } = save;
  const notifyEmailAdded = (): void => void pushToWindow('emails:added');
  const emailEmployeeJapaneseName: FindJapaneseName = (employeeId) =>
    decodeSqlText(
      reference.getMasterEmployeesDb().prepare('SELECT name_jp FROM employees WHERE id = ?').pluck().get(employeeId),
    ) || null;

  return {
    notifyEmailAdded,
    emailEmployeeJapaneseName,
    ensureAircraftHubReturnEmail: (instanceId, eventId, hubIcao) =>
      writeHubReturnMail(getGameStateDb(), instanceId, eventId, hubIcao, emailEmployeeJapaneseName),
    ensureAircraftAcquiredEmail: (instanceId) => {
      try {
        const mail = writeDeliveryMail(getGameStateDb(), instanceId, emailEmployeeJapaneseName);
        if (mail === 'written') notifyEmailAdded();
        return mail !== 'not delivered yet';
      } catch (error) {
        console.error('[aircraft-acquired-email] failed', error);
        return false;
      }
    },
    handlers: {
      'emails:get-all': () => {
        const db = getGameStateDb();
        return localizeServerEmails(db.prepare<[], EmailRow>(EMAILS_NEWEST_FIRST_SQL).all(), readMailLanguage(db));
      },
      'emails:add': (mail) => {
        const known = mail.delete_trigger ? findEmail(getGameStateDb(), mail.delete_trigger) : undefined;
        if (known !== undefined) return known;
        // The mail gets the current time, whatever time the page sends.
        const written = insertEmail(getGameStateDb(), { ...mail, created_at: undefined });
        notifyEmailAdded();
        return written;
      },
      'emails:ensure-check-ride': (notices) => {
        const added = ensureCheckRideEmails(getGameStateDb(), notices);
        if (added > 0) notifyEmailAdded();
        return added;
      },
      'emails:mark-read': (id) => getGameStateDb().prepare('UPDATE emails SET is_read = 1 WHERE id = ?').run(id),
      'emails:delete': (id) => getGameStateDb().prepare(DELETE_EMAIL_SQL).run(id),
      'emails:get-unread-count': () =>
        getGameStateDb().prepare<[], number>('SELECT count(*) FROM emails WHERE is_read = 0').pluck().get() ?? 0,
    },
  };
};
