/** Writes one mail for each check ride that the player's level unlocks. */
import type { Database } from 'better-sqlite3';
import type { CheckRideNotice } from '../../../bridge/emails.ts';
import type { UserStatusRow } from '../../../rules/records/player.ts';
import { type PilotLicenceRating, pilotLicenceRatings } from '../../../rules/records/staff.ts';
import { fieldsOf, textOrEmpty } from '../../readUntypedValues.ts';
import { insertEmail } from './insertEmail.ts';

/**
 * The level that unlocks each check ride. `bit` is set in `check_ride_email_notified_mask` once the player needs no mail about it
 * any more.
 */
const checkRides: readonly { readonly level: number; readonly rating: PilotLicenceRating; readonly bit: number }[] = [
  { level: 5, rating: 'Multi', bit: 1 },
  { level: 10, rating: 'Jet', bit: 2 },
  { level: 20, rating: 'Airliner', bit: 4 },
  { level: 25, rating: 'Heavy', bit: 8 },
];

/**
 * Writes the missing mails, and returns how many. `notices` holds their texts, which the page sends. If a text is missing, a
 * later call writes its mail.
 */
export const ensureCheckRideEmails = (db: Database, notices: unknown): number =>
  db.transaction(() => {
    const player = db
      .prepare<[], Pick<UserStatusRow, 'level' | 'pilot_rating_index' | 'check_ride_email_notified_mask'>>(
        'SELECT level, pilot_rating_index, check_ride_email_notified_mask FROM user_status',
      )
      .get();
    if (!player) return 0;
    let known = player.check_ride_email_notified_mask;
    let added = 0;
    for (const { level, rating, bit } of checkRides) {
      if (player.level < level || known & bit) continue;
      if (player.pilot_rating_index < pilotLicenceRatings.indexOf(rating) && !hasMailAbout(db, rating)) {
        const notice = findNotice(notices, level);
        if (!notice) continue;
        const { fromName: from_name, subject, body } = notice;
        insertEmail(db, { type: 'CHECK_RIDE_AVAILABLE', from_name, subject, body });
        added += 1;
      }
      known |= bit;
    }
    if (known !== player.check_ride_email_notified_mask) {
      db.prepare('UPDATE user_status SET check_ride_email_notified_mask = ?').run(known);
    }
    return added;
  })();

const hasMailAbout = (db: Database, rating: PilotLicenceRating): boolean =>
  db.prepare("SELECT 1 FROM emails WHERE type = 'CHECK_RIDE_AVAILABLE' AND subject LIKE ?").get(`%${rating}%`) !== undefined;

const findNotice = (notices: unknown, level: number): CheckRideNotice | undefined =>
  (Array.isArray(notices) ? notices : [])
    .map(fieldsOf)
    .filter((notice) => notice.level === level)
    .map(({ fromName, subject, body }) => ({
      level,
      fromName: textOrEmpty(fromName),
      subject: textOrEmpty(subject),
      body: textOrEmpty(body),
    }))
    .find(({ fromName, subject, body }) => fromName && subject && body);
