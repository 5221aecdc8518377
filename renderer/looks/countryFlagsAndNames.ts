/** Returns the flags and names of countries by their ISO codes. */
import { getIntlLocale } from '../texts/language.ts';

const FLAG_COUNTRY_CODES: ReadonlySet<string> = new Set(
  `AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV BW BY BZ CA CC CD
  CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO FR GA GB GD GE GF
  GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE JM JO JP KE KG KH KI KM KN
  KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MV MW MX MY MZ NA
  NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI
  SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA UG UM US UY UZ VA VC VE VG VI
  VN VU WF WS XK YE YT ZA ZM ZW`.split(/\s+/),
);

/** Returns the address of the flag's picture, or null when there is none. */
export const regionalFlagSrc = (code: string | null | undefined): string | null => {
  const region = (code ?? '').trim().toUpperCase();
  // The market has a region code of its own for Alaska, which is shown with the flag of the United States.
  const country = region === 'AK' ? 'US' : region;
  return FLAG_COUNTRY_CODES.has(country) ? `/images/icons/flags/${country.toLowerCase()}.svg` : null;
};

/** The objects that translate country codes, one for each language. They are kept, because creating one is slow. */
const names = new Map<string, Intl.DisplayNames>();

/** Returns the country's name, in the player's language unless another one is given. */
export const countryName = (code: string | null | undefined, locale = getIntlLocale()): string => {
  if (!code) return '';
  const known = names.get(locale) ?? new Intl.DisplayNames(locale, { type: 'region' });
  names.set(locale, known);
  try {
    return known.of(code) ?? code;
  } catch {
    // `of` throws when the code doesn't have the form of a country code.
    return code;
  }
};
