/** The aviation authority congratulates. */
import { pilotRatings } from '../../rules/records/staff.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { tell } from '../state/windowEvents.ts';
import { fill, t } from '../texts/texts.ts';

const sendMail = async (now: number, offerToken: string): Promise<void> => {
  const from = t('mail_aviation_authority');
  const rating = pilotRatings[now] ?? now;
  // The ratings are earned one after the other.
  const prev = pilotRatings[now - 1] ?? now - 1;
  const about = { name: usePlayerStore.getState().playerName, rating, prev, from };
  await window.emailsAPI.add({
    type: 'SYSTEM',
    from_name: from,
    subject: fill(t('player_email_rating_subject'), about),
    body: fill(t('player_email_rating_body'), about),
    auto_delete: 1,
    // The server may tell of the same rating twice.
    delete_trigger: `check-ride:${offerToken}`,
    related_icao: null,
  });
  tell('wl:email-added');
};

/** `rating`: its place on the ladder. One mail for each check ride. */
export const mailRating = (rating: number, offerToken: string): void => {
  sendMail(rating, offerToken).catch((error) => console.error('[check ride] mail:', error));
};
