/** Writes the mails that tell the player which check rides they can take now that they have reached a new level. */
import type { CheckRideNotice } from '../../bridge/emails.ts';
import { type PilotLicenceRating, pilotLicenceRatings } from '../../rules/records/staff.ts';
import { RATING_UNLOCK_LEVEL } from '../../rules/staff/licenceRatings.ts';
import { fill, t } from '../texts/texts.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';

const describe = (rating: PilotLicenceRating): CheckRideNotice => {
  const values = { rating, lv: RATING_UNLOCK_LEVEL[rating] };
  return {
    level: values.lv,
    fromName: t('pr_email_checkride_from'),
    subject: fill(t('pr_email_checkride_subject'), values),
    body: fill(t('pr_email_checkride_body'), values),
  };
};

const tellOfNewMail = () => sendEventWithinPage('wl:email-added');

/** Makes the main process write a mail about each check ride that the player's level unlocks, unless it has done so before. */
export const ensureCheckRideEmailNotices = async (): Promise<void> => {
  const added = (await window.emailsAPI?.ensureCheckRide(pilotLicenceRatings.slice(1).map(describe))) ?? 0;
  if (added > 0) tellOfNewMail();
};

/**
 * Writes a mail for each check ride for which `levelNow` is high enough and `levelBefore` wasn't. Ratings that the player already
 * has are left out.
 */
export const announceUnlockedCheckRides = (levelBefore: number, levelNow: number, pilotRatingIndex: number): void => {
  for (const rating of pilotLicenceRatings.slice(pilotRatingIndex + 1)) {
    const { level, fromName, subject, body } = describe(rating);
    if (level <= levelBefore || level > levelNow) continue;
    const mail = { type: 'CHECK_RIDE_AVAILABLE', from_name: fromName, subject, body, auto_delete: 0 } as const;
    // If this fails, `ensureCheckRideEmailNotices` writes the mail after the next answer from the server.
    window.emailsAPI?.add(mail).then(tellOfNewMail, () => undefined);
  }
};
