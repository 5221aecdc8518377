/** The in-game mailbox. */
import type { Language, SqliteBoolean } from './columnTypes.ts';

type MailType =
  | 'SYSTEM'
  | 'MAINTENANCE'
  | 'AIRCRAFT_ACQUIRED'
  | 'CHECK_RIDE_AVAILABLE'
  | 'CRAFT_COMPLETE'
  | 'SETTLEMENT'
  | 'UNDERGROUND'
  | 'NOTICE'
  | 'EVENT'
  | 'REWARD';

/** Table `emails`. Only mails from the server have values in the last four columns. */
export type EmailRow = {
  readonly id: number;
  readonly type: MailType;
  readonly from_name: string;
  readonly subject: string;
  /** Paragraphs are separated by an empty line. */
  readonly body: string;
  readonly is_read: SqliteBoolean;
  /** 1 when the mail is to be removed 15 days after `created_at`. */
  readonly auto_delete: SqliteBoolean;
  /** A key for what the mail is about. No second mail with the same key is stored. */
  readonly delete_trigger: string | null;
  readonly related_icao: string | null;
  readonly created_at: string;
  /** The mail's `campaign_id` on the server. Null for a mail that the program itself wrote. */
  readonly server_reward_mail_id: string | null;
  readonly attached_special_currency: number | null;
  readonly claimed_at: string | null;
  /** `MailTranslations` as JSON. */
  readonly server_mail_translations: string | null;
};

export type MailTranslations = Readonly<Record<Language, Readonly<{ subject: string; body: string }>>>;
