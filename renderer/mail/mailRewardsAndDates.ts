/** Reads the miles that a mail brings, decides whether the mail can be deleted, and formats its time. */
import type { EmailRow } from '../../rules/records/mail.ts';
import { twoDigits } from '../../rules/times.ts';

type RewardFields = Pick<EmailRow, 'server_reward_mail_id' | 'attached_special_currency' | 'claimed_at'>;

/** Returns the miles that the server has attached to a mail, whether they are claimed or not. */
export const readMilesReward = ({ server_reward_mail_id, attached_special_currency }: RewardFields): number =>
  server_reward_mail_id ? Math.max(0, attached_special_currency ?? 0) : 0;

/** A mail with unclaimed miles can't be deleted, because the miles would be lost. */
export const isDeletable = (mail: RewardFields): boolean => readMilesReward(mail) === 0 || Boolean(mail.claimed_at);

/** A time as the database writes it: in UTC, but without a time zone. */
const DATABASE_TIME = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d(?:\.\d+)?)$/;

/** Returns the time in this computer's time zone, such as "03-17 14:05". */
export const formatDate = (iso: string): string => {
  const date = new Date(iso.replace(DATABASE_TIME, '$1T$2Z'));
  if (Number.isNaN(date.getTime())) return iso.slice(0, 10);
  const day = [date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
  return `${day} ${[date.getHours(), date.getMinutes()].map(twoDigits).join(':')}`;
};
