/** The mails that tell the player of the check ride which his new level opens. */
import type { CheckRideNotice } from '../../bridge/emails.ts';
import { type PilotRating, pilotRatings } from '../../rules/records/staff.ts';
import { RATING_UNLOCK_LEVEL } from '../../rules/staff/ratings.ts';
import { fill, t } from '../texts/texts.ts';
import { tell } from './windowEvents.ts';

const describe = (rating: PilotRating): CheckRideNotice => {
  const values = { rating, lv: RATING_UNLOCK_LEVEL[rating] };
  return {
    level: values.lv,
    fromName: t('pr_email_checkride_from'),
    subject: fill(t('pr_email_checkride_subject'), values),
    body: fill(t('pr_email_checkride_body'), values),
  };
};

const tellOfNewMail = () => tell('wl:email-added');

/** Adds the mails that are missing for the level in the save. */
export const ensureCheckRideEmailNotices = async (): Promise<void> => {
  const added = (await window.emailsAPI?.ensureCheckRide(pilotRatings.slice(1).map(describe))) ?? 0;
  if (added > 0) tellOfNewMail();
};

/** For every check ride that lies between the two levels and whose rating the player doesn't hold yet. */
export const mailOpenedCheckRides = (levelBefore: number, levelNow: number, pilotRatingIndex: number): void => {
  for (const rating of pilotRatings.slice(pilotRatingIndex + 1)) {
    const { level, fromName, subject, body } = describe(rating);
    if (level <= levelBefore || level > levelNow) continue;
    const mail = { type: 'CHECK_RIDE_AVAILABLE', from_name: fromName, subject, body, auto_delete: 0 } as const;
    // A lost mail comes with the next answer of the server.
    window.emailsAPI?.add(mail).then(tellOfNewMail, () => undefined);
  }
};
