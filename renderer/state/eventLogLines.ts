/** Writes the lines of the event log about hired crews, ferries and maintenance. */
import { msfsAirportCode, type SimulatorAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { AI_SEARCH_WAIT_MS, getAiSearchFerry } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { PlaceholderValues } from '../../rules/fill.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { formatNumber } from '../texts/amounts.ts';
import { formatHhMm, splitMinutes } from '../texts/durations.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { EVLOG_HIGHLIGHT_END, EVLOG_HIGHLIGHT_START, type EventLogCategory, useEventLogStore } from './eventLogStore.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';

const { addEvent, markNotifiedOnce } = useEventLogStore.getState();

/** The values for the placeholders in a text of the log. `{from}` and `{to}` always stand for airports. */
type LineValues = PlaceholderValues & Readonly<Partial<Record<'from' | 'to', SimulatorAirportCode>>>;

const describe = (key: TextKey, values: LineValues): string => fill(t(key), values);
export const addEventLogLine = (category: EventLogCategory, key: TextKey, values: LineValues = {}): void =>
  addEvent(category, describe(key, values));

export const formatDurationSec = (seconds: number): string => {
  const duration = splitMinutes(Math.round(Math.round(seconds) / 60));
  return fill(t(duration.h > 0 ? 'evlog_dur_hm' : 'evlog_dur_m'), duration);
};

/** Returns hours and minutes, such as "1:02". */
export const formatArrivalDurationSec = (seconds: number): string => formatHhMm(Math.round(seconds / 60));

const formatDollars = (amount: number): string => formatNumber(Math.round(amount));
/** The texts have a "$" before the amount, so a loss would read "$-38". This makes it "-$38". */
const putSignFirst = (text: string): string => text.replace('$-', '-$');

export const logAiSearching = (ac: string): void => addEventLogLine('aimission', 'evlog_ai_searching', { ac });
export const logAiSearchWaiting = (ac: string): void =>
  addEventLogLine('aimission', 'evlog_ai_search_waiting', { ac, minutes: AI_SEARCH_WAIT_MS / 60_000 });

export const logAiAccepted = (ac: string, from: string, to: string, totalSec: number, reward: number): void => {
  const expected = putSignFirst(fill(t('evlog_ai_reward_label'), { amt: formatDollars(reward) }));
  const highlighted = `${EVLOG_HIGHLIGHT_START}${expected}${EVLOG_HIGHLIGHT_END}`;
  const route = { from: msfsAirportCode(from), to: msfsAirportCode(to) };
  addEventLogLine('aimission', 'evlog_ai_accepted', { ac, ...route, dur: formatDurationSec(totalSec), reward: highlighted });
};
export const logAiCompleted = (ac: string, to: string, reward: number): void =>
  addEvent(
    'aimission',
    putSignFirst(describe('evlog_ai_completed', { ac, to: msfsAirportCode(to), reward: formatDollars(reward) })),
  );

export const logFerryStart = (ac: string, from: string, to: string): void =>
  addEventLogLine('ferry', 'evlog_ferry_start', { ac, from: msfsAirportCode(from), to: msfsAirportCode(to) });
export const logFerryArrived = (ac: string, to: string): void =>
  addEventLogLine('ferry', 'evlog_ferry_arrived', { ac, to: msfsAirportCode(to) });

export const logMaintenanceStart = (ac: string, minutes: number): void =>
  addEventLogLine('maintenance', 'evlog_maint_start', { ac, min: Math.max(0, Math.round(minutes)) });
export const logMaintenanceCancel = (ac: string): void => addEventLogLine('maintenance', 'evlog_maint_cancel', { ac });
export const logMaintenanceInstant = (ac: string): void => addEventLogLine('maintenance', 'evlog_maint_instant', { ac });

/** Returns the log line for an aircraft that is flying to a mission at another airport, otherwise null. */
export const getAiSearchFerryMessage = (aircraft: OwnedAircraft): string | null => {
  const plan = getAiSearchFerry(aircraft);
  if (!plan) return null;
  return describe('evlog_ai_search_ferry', {
    ac: formatAircraftLabel(aircraft),
    from: msfsAirportCode(plan.origin),
    to: msfsAirportCode(aircraft.transit_to_icao),
  });
};

/** Logs that the aircraft is flying to a mission at another airport. Further calls during the same flight add no line. */
export const logAiSearchFerry = (aircraft: OwnedAircraft): void => {
  const message = getAiSearchFerryMessage(aircraft);
  if (message === null) return;
  if (markNotifiedOnce(`ai-search-ferry:${aircraft.id}:${getAiSearchFerry(aircraft)?.id}`)) addEvent('ferry', message);
};
