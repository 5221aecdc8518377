/** Finds the text that tells the player why the game server refused an offer. */
import { msfsAirportCode } from '../airports/airportCodesInSaveAndSimulator.ts';
import { anyObject, parseAndCheckJson } from '../valueShapes.ts';
import type { TextKeyWithValues } from './aircraftAndCrewEligibility.ts';

const CODE_MESSAGE = {
  WRONG_LOCATION: 'mds_err_wrong_location',
  LOCATION_UNKNOWN: 'mds_err_location_unknown',
  AIRCRAFT_NOT_AT_DEPARTURE: 'mds_err_ac_not_at_dep',
  AIRCRAFT_NOT_AVAILABLE: 'mds_err_ac_unavailable',
  AIRCRAFT_INELIGIBLE: 'mds_err_ac_ineligible',
  AIRCRAFT_IN_AI_MISSION: 'mds_err_ac_in_ai',
  MISSION_IN_PROGRESS: 'mds_err_mission_active',
  INVALID_OFFER: 'mds_err_offer_invalid',
  RATING_NOT_NEXT: 'mds_err_rating_not_next',
  FEE_NOT_PAID: 'mds_err_fee_not_paid',
  CREW_INVALID: 'mds_err_crew_invalid',
  CREW_IN_AI_MISSION: 'mds_err_crew_in_ai',
} as const;
type DomainCode = keyof typeof CODE_MESSAGE;

const isDomainCode = (code: string | undefined): code is DomainCode => code !== undefined && Object.hasOwn(CODE_MESSAGE, code);

type AcceptanceFailure = TextKeyWithValues<
  (typeof CODE_MESSAGE)[DomainCode] | 'mkt_lease_expired' | 'mas_lease_start_blocked' | 'mds_accept_server_failed'
>;

/** Returns those fields of a JSON message that hold strings. Returns none if the message isn't JSON. */
const readTexts = (message: string | undefined): ReadonlyMap<string, string> => {
  // The message isn't JSON when the failure doesn't come from the game server.
  const fields = Object.entries(parseAndCheckJson(message, anyObject) ?? {});
  return new Map(fields.filter((field): field is [string, string] => typeof field[1] === 'string'));
};

/** Returns the text for the player. `code` and `message` come from the failed request. */
export const explainFailedOfferAcceptance = (code: string, message?: string): AcceptanceFailure => {
  const texts = readTexts(message);
  const domainCode = texts.get('code');
  if (domainCode === 'LEASE_START_BLOCKED') {
    return { textKey: texts.get('reason') === 'LEASE_EXPIRED' ? 'mkt_lease_expired' : 'mas_lease_start_blocked' };
  }
  if (!isDomainCode(domainCode)) return { textKey: 'mds_accept_server_failed', values: { code: domainCode ?? code } };
  const at = msfsAirportCode(texts.get('at') ?? texts.get('location_icao') ?? '-');
  const dep = msfsAirportCode(texts.get('departure_icao') ?? '-');
  return { textKey: CODE_MESSAGE[domainCode], values: { at, dep } };
};
