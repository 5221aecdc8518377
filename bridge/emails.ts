/** The in-game mailbox. */
import type { EmailRow } from '../rules/records/mail.ts';
import { anyObject, anything, number } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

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
const written = declareAnswerType<unknown>();

export const emailsAPI = {
  /** Returns all mails, the newest first. */
  getAll: requestChannel('emails:get-all', noArguments, declareAnswerType<readonly EmailRow[]>()),
  add: requestChannel('emails:add', declareArguments<[payload: NewEmail]>(anyObject), written),
  /**
   * Adds those `notices` that the player's level has unlocked and that the mailbox doesn't contain yet. Returns how many were
   * added.
   */
  ensureCheckRide: requestChannel(
    'emails:ensure-check-ride',
    declareArguments<[notices: UncheckedArgument<readonly CheckRideNotice[]>]>(anything),
    declareAnswerType<number>(),
  ),
  markRead: requestChannel('emails:mark-read', declareArguments<[id: number]>(number), written),
  delete: requestChannel('emails:delete', declareArguments<[id: number]>(number), written),
  getUnreadCount: requestChannel('emails:get-unread-count', noArguments, declareAnswerType<number>()),
  /** Called after each new mail, whether the page or the main process has added it. */
  onAdded: pushChannel('emails:added', declarePayloadType<[]>()),
} as const;
