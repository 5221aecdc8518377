/** Formats the details of flights for the logbook and for the totals of the player's career. */
import type { FlightLogRow } from '../../rules/records/ledger.ts';
import { dollars } from '../texts/amounts.ts';
import { formatHhMm, shortDuration } from '../texts/durations.ts';
import { t } from '../texts/texts.ts';
import { parseUtcTimestamp } from '../time/localDays.ts';

/** Returns hours and minutes, such as "1:05". */
export const formatFlightDuration = formatHhMm;

/** Returns a duration such as "1h 5m", "2h" or "40m". */
export const formatCareerDuration = shortDuration;

/** Returns month and day in the player's time zone, such as "03/07". */
export const fmtDate = (createdAt: string): string => {
  const time = parseUtcTimestamp(createdAt);
  return time ? [time.getMonth() + 1, time.getDate()].map((part) => String(part).padStart(2, '0')).join('/') : '—';
};

/** Returns D if it was day at the departure airport at this time, and N if it was night. The longitude tells the local hour. */
export const getDayNight = (createdAt: string, longitude: number): 'D' | 'N' => {
  const utcHour = parseUtcTimestamp(createdAt)?.getUTCHours() ?? 0;
  const hour = (((utcHour + Math.round(longitude / 15)) % 24) + 24) % 24;
  return hour >= 6 && hour < 19 ? 'D' : 'N';
};

interface LandingLook {
  readonly label: string;
  readonly color: string;
}

const GREY = '#8ba0b8';

/** How the logbook shows each landing grade. Today's rules no longer give the grade `Gear`, but old flights can have it. */
const landings: Readonly<Record<string, LandingLook>> = {
  Excellent: { label: 'EX', color: '#27ae60' },
  Good: { label: 'GD', color: '#4a90d9' },
  Normal: { label: 'Nr', color: GREY },
  Firm: { label: 'FIRM', color: GREY },
  Hard: { label: 'HARD', color: '#e67e22' },
  Severe: { label: 'SEVERE', color: '#e67e22' },
  Structural: { label: 'STRUCT', color: '#e74c3c' },
  Gear: { label: 'STRUCT', color: '#e74c3c' },
  Crash: { label: 'CRASH', color: '#8e0000' },
};

export const describeLanding = ({
  landing_grade,
  landed_fpm,
}: {
  readonly landing_grade: string | null;
  readonly landed_fpm: number | null;
}): LandingLook => {
  const grade = landing_grade || 'Normal';
  const look = (Object.hasOwn(landings, grade) && landings[grade]) || { label: grade.slice(0, 2), color: GREY };
  // A landing whose vertical speed wasn't measured has been stored with one of these two grades.
  const isUnmeasured = landed_fpm === null && (grade === 'Firm' || grade === 'Normal');
  return isUnmeasured ? { ...look, label: t('mas_landing_unmeasured') } : look;
};

export const formatEarned = (earned: FlightLogRow['net_earned']): string => dollars(Math.round(earned ?? 0)).replace('-', '−');
