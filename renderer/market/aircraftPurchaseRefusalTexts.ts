/** Explains in the player's language why the company can't buy or lease an aircraft. */
import { RATING_EFFECTIVE_CATEGORY } from '../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import { minAllowedAirportType } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { readRefusal } from '../../rules/serverRefusalReason.ts';
import { categoryToRequiredRating } from '../../rules/staff/licenceRatings.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';

/** The texts for the server's refusals, by their codes. */
const MESSAGE_KEY: Readonly<Record<string, TextKey>> = {
  LISTING_NOT_FOUND: 'mkt_err_listing_gone',
  LISTING_EXPIRED: 'mkt_err_listing_expired',
  LISTING_SOLD: 'mkt_err_listing_sold',
  INSUFFICIENT_FUNDS: 'mkt_buy_no_bal',
  AIRPORT_NOT_FOUND: 'mkt_err_airport',
  UNKNOWN_TYPE: 'mkt_err_unknown_type',
  INVALID_DESTINATION: 'mkt_err_destination',
};

const AP_GRADE_LABEL_KEY = {
  small: 'mkt_ap_grade_small',
  medium: 'mkt_ap_grade_medium',
  large: 'mkt_ap_grade_large',
} as const satisfies Record<string, TextKey>;

/** Returns two lines: the rating that is needed, and the one that the player has. */
const formatAcquisitionRatingNotice = (required: string, current: string, isUsed: boolean): string => {
  const need = fill(t(isUsed ? 'mkt_rating_required_used' : 'mkt_rating_required'), { required });
  return `${need}\n${fill(t('mkt_rating_current'), { current })}`;
};

type RatedAircraft = Pick<CatalogueAircraft, 'category' | 'engine_count' | 'size'>;

export const aircraftAcquisitionRatingNotice = (ratingIndex: number, aircraft: RatedAircraft, isUsed = false): string => {
  const required = categoryToRequiredRating(aircraft.category, aircraft.engine_count, aircraft.size);
  return formatAcquisitionRatingNotice(required ?? '—', RATING_EFFECTIVE_CATEGORY[ratingIndex] ?? '—', isUsed);
};

export const hubIncompatibleMessage = (allowedAirportTypes: string | null | undefined): string => {
  const smallest = minAllowedAirportType(allowedAirportTypes);
  // No hub is too small for an aircraft that can use small airports, so this one is too large.
  if (smallest === 'small') return t('mkt_err_hub_airport_too_large');
  return fill(t('mkt_err_hub_airport_incompatible'), { type: smallest ? t(AP_GRADE_LABEL_KEY[smallest]) : '' });
};

const wordOr = (value: unknown): string => (typeof value === 'string' && value ? value : '—');

export const purchaseErrorText = (
  message: string | undefined,
  { allowed_airport_types }: Pick<CatalogueAircraft, 'allowed_airport_types'>,
  isUsed = false,
): string => {
  const { code, required_rating, current_rating } = readRefusal({ message });
  if (code === 'PLAYER_RATING_REQUIRED') {
    return formatAcquisitionRatingNotice(wordOr(required_rating), wordOr(current_rating), isUsed);
  }
  if (code === 'HUB_AIRPORT_INCOMPATIBLE') return hubIncompatibleMessage(allowed_airport_types);
  const known = typeof code === 'string' && Object.hasOwn(MESSAGE_KEY, code) ? MESSAGE_KEY[code] : undefined;
  return t(known ?? 'mkt_buy_err_server');
};
