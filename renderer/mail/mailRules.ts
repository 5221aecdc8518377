/** What can be done with a mail, and how its time reads. */
import type { EmailRow } from '../../rules/records/mail.ts';
import { twoDigits } from '../../rules/times.ts';

type RewardFields = Pick<EmailRow, 'server_reward_mail_id' | 'attached_special_currency' | 'claimed_at'>;

/** Miles that came with a mail of the server, claimed or not. */
export const attachedMiles = ({ server_reward_mail_id, attached_special_currency }: RewardFields): number =>
  server_reward_mail_id ? Math.max(0, attached_special_currency ?? 0) : 0;

/** Miles that were never claimed would be lost. */
export const isDeletable = (mail: RewardFields): boolean => attachedMiles(mail) === 0 || Boolean(mail.claimed_at);

/** As the database stamps a time: in UTC, but without saying so. */
const DATABASE_TIME = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d(?:\.\d+)?)$/;

/** In the local time of this machine, such as "03-17 14:05". */
export const formatDate = (iso: string): string => {
  const date = new Date(iso.replace(DATABASE_TIME, '$1T$2Z'));
  if (Number.isNaN(date.getTime())) return iso.slice(0, 10);
  const day = [date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
  return `${day} ${[date.getHours(), date.getMinutes()].map(twoDigits).join(':')}`;
};
