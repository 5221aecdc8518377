/** The aviation authority congratulates. */
import { pilotRatings } from '../../../rules/records/staff.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { fill, t } from '../../texts/texts.ts';

const sendMail = async (before: number, now: number): Promise<void> => {
  const from = t('mail_aviation_authority');
  const rating = pilotRatings[now] ?? now;
  const about = { name: usePlayerStore.getState().playerName, rating, prev: pilotRatings[before] ?? before, from };
  await window.emailsAPI.add({
    type: 'SYSTEM',
    from_name: from,
    subject: fill(t('player_email_rating_subject'), about),
    body: fill(t('player_email_rating_body'), about),
    auto_delete: 1,
    delete_trigger: null,
    related_icao: null,
  });
  window.dispatchEvent(new Event('wl:email-added'));
};

/** On the ratings' places on the ladder. */
export const mailRating = (before: number, now: number): void => {
  sendMail(before, now).catch((error) => console.error('[check ride] mail:', error));
};
