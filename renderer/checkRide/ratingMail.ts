/** Writes the mail in which the aviation authority congratulates the player on a new rating. */
import { pilotLicenceRatings } from '../../rules/records/staff.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, t } from '../texts/texts.ts';

const sendMail = async (now: number, offerToken: string): Promise<void> => {
  const from = t('mail_aviation_authority');
  const rating = pilotLicenceRatings[now] ?? now;
  // Players earn the ratings in the order of this list, so the entry before the new rating is the player's old rating.
  const prev = pilotLicenceRatings[now - 1] ?? now - 1;
  const about = { name: usePlayerStore.getState().playerName, rating, prev, from };
  await window.emailsAPI.add({
    type: 'SYSTEM',
    from_name: from,
    subject: fill(t('player_email_rating_subject'), about),
    body: fill(t('player_email_rating_body'), about),
    auto_delete: 1,
    // The main process stores only one mail for each `delete_trigger`. Otherwise a rating that the server reports twice would
    // lead to two mails.
    delete_trigger: `check-ride:${offerToken}`,
    related_icao: null,
  });
  sendEventWithinPage('wl:email-added');
};

/**
 * Writes the mail for a passed check ride. Further calls for the same check ride add no mail. `rating` is an index of
 * `pilotLicenceRatings`.
 */
export const mailNewRating = (rating: number, offerToken: string): void => {
  sendMail(rating, offerToken).catch((error) => console.error('[check ride] mail:', error));
};
