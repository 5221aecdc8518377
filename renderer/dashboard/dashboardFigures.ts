/** Adds up what the dashboard shows, and formats the figures. */
import type { FlightLogRow, TransactionRow } from '../../rules/records/ledger.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import { isAircraftOnAir } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { formatNumber } from '../texts/amounts.ts';
import { splitMinutes } from '../texts/durations.ts';
import { fill, t } from '../texts/texts.ts';
import { isUtcTimestampThisWeekLocal, isUtcTimestampTodayLocal } from '../time/localDays.ts';

/** Returns how many dollars flights have earned today and this week. The flights of hired crews count, too. */
export const sumEarnings = (rows: readonly Pick<TransactionRow, 'type' | 'amount' | 'created_at'>[], now: Date) => {
  const earnings = { today: 0, week: 0 };
  for (const { type, amount, created_at } of rows) {
    if (type !== 'MISSION_REWARD' && type !== 'AI_MISSION_REWARD') continue;
    if (isUtcTimestampThisWeekLocal(created_at, now)) earnings.week += amount;
    if (isUtcTimestampTodayLocal(created_at, now)) earnings.today += amount;
  }
  return earnings;
};

type LoggedFlight = Pick<FlightLogRow, 'created_at' | 'distance_nm' | 'flight_time_min'>;

/** Adds up the flights of today. */
export const sumTodaysFlights = (rows: readonly LoggedFlight[], now: Date) => {
  const operations = { flights: 0, distNm: 0, timeMin: 0 };
  for (const { created_at, distance_nm, flight_time_min } of rows) {
    if (!isUtcTimestampTodayLocal(created_at, now)) continue;
    operations.flights += 1;
    operations.distNm += distance_nm;
    operations.timeMin += flight_time_min;
  }
  return operations;
};

const standbyStates: readonly string[] = ['IDLE', 'AWAITING_APPROVAL', 'DISPATCH_COUNTDOWN'];

/**
 * Counts the aircraft that fly, are ready, or are in maintenance. An aircraft whose `ai_status` is GROUNDED counts as none of
 * these.
 */
export const countFleet = (
  fleet: readonly Pick<OwnedAircraft, 'id' | 'ai_status'>[],
  mission: Pick<ActiveMission, 'selectedAircraftId'> | null,
  phase: MissionPhase,
) => {
  const grounded = fleet.filter((aircraft) => !isAircraftOnAir(aircraft, mission, phase));
  return {
    flying: fleet.length - grounded.length,
    standby: grounded.filter(({ ai_status }) => standbyStates.includes(ai_status)).length,
    maint: grounded.filter(({ ai_status }) => ai_status === 'MAINTENANCE').length,
  };
};

const units = ['', 'K', 'M', 'B'];

/** Returns a text such as "1.23K". A billion is the largest unit. */
export const compactAmount = (amount: number): string => {
  if (!Number.isFinite(amount)) return formatNumber(amount);
  let value = Math.abs(amount);
  let unit = 0;
  const rounded = () => Math.round(value * 100) / 100;
  // If rounding gives 1,000 of a unit, the next unit is used: 999,999 is 1M, not 1,000K.
  while (rounded() >= 1000 && unit < units.length - 1) {
    value /= 1000;
    unit += 1;
  }
  return `${amount < 0 ? '-' : ''}${formatNumber(rounded())}${units[unit]}`;
};

export const fmtFlightTime = (minutes: number): string => fill(t('main_dash_time_fmt'), splitMinutes(Math.round(minutes)));
