/** Prepares the values that fill the placeholders in a contract's story, such as the names of its airports. */
import type { Airport } from '../../rules/records/airports.ts';
import type { Language } from '../../rules/records/columnTypes.ts';

export type StoryPlaceholderValues = Readonly<Record<string, string | number>>;

/** Shown in place of a value that the server hasn't sent. */
export const NO_VALUE = '—';

/** Outdated names of passenger groups, by the group's id. If the server sends one, the page shows the current name. */
export const PREVIOUS_ENGLISH_PASSENGER_SUBJECT_NAMES: Readonly<Record<string, string>> = {
  'tour-group': 'Travel Agency Group Customers',
  'airline-recovery-group': 'Cancelled-Flight Replacement Passengers',
  'stranded-connection-group': 'Disrupted-Connection Replacement Passengers',
  'sports-star-party': 'Lead Athletes and Entourage',
  'mobile-maintenance-team': 'Mobile Maintenance Technical Team',
};
export const PREVIOUS_JAPANESE_PASSENGER_SUBJECT_NAMES: Readonly<Record<string, string>> = {
  'airline-recovery-group': '欠航便の代替搭乗者',
  'stranded-connection-group': '乗継便欠航の代替乗客',
  'schedule-recovery-group': '運航スケジュール復旧対象の乗客',
  'tour-group': '旅行会社の団体顧客',
  'government-working-team': '政府実務団',
  'board-delegation': '取締役会役員代表団',
  'client-site-team': '顧客先現地派遣チーム',
};

export type StoryAirport = Partial<Pick<Airport, 'icao' | 'name' | 'municipality'>> | null | undefined;

const nameOf = (airport: StoryAirport): string => airport?.name?.trim() || airport?.icao || '';

export const airportVariables = (departure: StoryAirport, arrival: StoryAirport) => ({
  dep_name: nameOf(departure),
  arr_name: nameOf(arrival),
  arr_city: arrival?.municipality?.trim() || nameOf(arrival),
});

const displayValue = (value: string | number | null | undefined): string => String(value ?? '').trim() || NO_VALUE;

export const issuerName = (variables: StoryPlaceholderValues | null, language: Language): string => {
  const key = { ko: 'issuer_name', en: 'issuer_name_en', ja: 'issuer_name_ja' }[language];
  return displayValue(variables?.[key] ?? variables?.issuer_name);
};
