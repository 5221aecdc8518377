/** The in-game mailbox. */
import type { Flag, Language } from './columns.ts';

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

/** Table `emails`. The last four columns are set on the server's mails only. */
export type EmailRow = {
  readonly id: number;
  readonly type: MailType;
  readonly from_name: string;
  readonly subject: string;
  /** Paragraphs are separated by an empty line. */
  readonly body: string;
  readonly is_read: Flag;
  /** 1: removed 15 days after `created_at`. */
  readonly auto_delete: Flag;
  /** No second mail is stored under the same key. */
  readonly delete_trigger: string | null;
  readonly related_icao: string | null;
  readonly created_at: string;
  /** Id of the server's campaign. */
  readonly server_reward_mail_id: string | null;
  readonly attached_special_currency: number | null;
  readonly claimed_at: string | null;
  /** `MailTranslations`. */
  readonly server_mail_translations: string | null;
};

export type MailTranslations = Readonly<Record<Language, Readonly<{ subject: string; body: string }>>>;
