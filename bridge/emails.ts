/** The in-game mailbox. */
import type { EmailRow } from '../rules/records/mail.ts';
import { anything, number, record } from './checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, takesArguments, type UncheckedArgument } from './table.ts';

export type NewEmail = Pick<EmailRow, 'type' | 'from_name' | 'subject' | 'body'> &
  Partial<Pick<EmailRow, 'auto_delete' | 'delete_trigger' | 'related_icao'>>;

/**
 * The mail that tells the player of the check ride that `level` unlocks. Its subject must contain the rating's name, by which the
 * main process recognises a mail that the mailbox already has.
 */
export interface CheckRideNotice {
  readonly level: number;
  readonly fromName: string;
  readonly subject: string;
  readonly body: string;
}

// The answer to a call that changes the mailbox. The page only waits for it, and doesn't use its value.
const written = answersWith<unknown>();

export const emailsAPI = {
  /** Returns all mails, the newest first. */
  getAll: request('emails:get-all', noArguments, answersWith<readonly EmailRow[]>()),
  add: request('emails:add', takesArguments<[payload: NewEmail]>(record), written),
  /**
   * Adds those `notices` that the player's level has unlocked and that the mailbox doesn't contain yet. Returns how many were
   * added.
   */
  ensureCheckRide: request(
    'emails:ensure-check-ride',
    takesArguments<[notices: UncheckedArgument<readonly CheckRideNotice[]>]>(anything),
    answersWith<number>(),
  ),
  markRead: request('emails:mark-read', takesArguments<[id: number]>(number), written),
  delete: request('emails:delete', takesArguments<[id: number]>(number), written),
  getUnreadCount: request('emails:get-unread-count', noArguments, answersWith<number>()),
  /** Called after each new mail, whether the page or the main process has added it. */
  onAdded: push('emails:added', carriesPayload<[]>()),
} as const;
