/** The in-game mailbox. */
import type { EmailRow } from '../rules/records/mail.ts';
import { anything, number, record } from './checks.ts';
import { answers, carries, none, push, request, takes, type Unjudged } from './table.ts';

export type NewEmail = Pick<EmailRow, 'type' | 'from_name' | 'subject' | 'body'> &
  Partial<Pick<EmailRow, 'auto_delete' | 'delete_trigger' | 'related_icao'>>;

/** The mail that tells of the check ride which a level opens. Its subject must hold the rating's name. */
export interface CheckRideNotice {
  readonly level: number;
  readonly fromName: string;
  readonly subject: string;
  readonly body: string;
}

// Nobody reads this answer: it only says that the mailbox has been written.
const written = answers<unknown>();

export const emailsAPI = {
  /** Newest first. */
  getAll: request('emails:get-all', none, answers<readonly EmailRow[]>()),
  add: request('emails:add', takes<[payload: NewEmail]>(record), written),
  /** The number of mails added. */
  ensureCheckRide: request(
    'emails:ensure-check-ride',
    takes<[notices: Unjudged<readonly CheckRideNotice[]>]>(anything),
    answers<number>(),
  ),
  markRead: request('emails:mark-read', takes<[id: number]>(number), written),
  delete: request('emails:delete', takes<[id: number]>(number), written),
  getUnreadCount: request('emails:get-unread-count', none, answers<number>()),
  /** Whoever added the mail. */
  onAdded: push('emails:added', carries<[]>()),
} as const;
