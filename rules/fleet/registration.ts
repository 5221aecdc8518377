/** Chooses a random civil registration mark for a new aircraft, in the format of the country where the aircraft is acquired. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import {
  EMERGENCY_SUFFIXES,
  FRENCH_OVERSEAS_COUNTRIES,
  LETTERS,
  REG_MAP,
  REGISTRATION_JURISDICTIONS,
  UNRESOLVED_REGISTRATION_JURISDICTIONS,
} from './registrationMarksByCountry.ts';

type RegistrationErrorCode =
  'UNRESOLVED_JURISDICTION' | 'UNKNOWN_COUNTRY' | 'AIRCRAFT_DETAILS_REQUIRED' | 'REGISTRATION_EXHAUSTED';

/** Thrown when no mark can be found: Antarctica, for example, has no register. */
export class RegistrationError extends Error {
  override readonly name = 'RegistrationError';
  readonly code: RegistrationErrorCode;
  readonly country: string;

  constructor(code: RegistrationErrorCode, country: string) {
    super(`Aircraft registration: ${code} (${country})`);
    this.code = code;
    this.country = country;
  }
}

/** Returns the country that registers this country's aircraft. For most countries it is the country itself. */
const registrationJurisdiction = (countryCode: string): string => {
  const code = countryCode.trim().toUpperCase();
  return Object.hasOwn(REGISTRATION_JURISDICTIONS, code) ? (REGISTRATION_JURISDICTIONS[code] ?? code) : code;
};

type AircraftDetails = Partial<
  Pick<CatalogueAircraft, 'engine_count' | 'engine_type' | 'mtow_lbs' | 'max_pax' | 'crew_required'>
> & { readonly category?: string | null };

const KG_PER_LB = 0.45359237;

const engineKind = ({ engine_type, category }: AircraftDetails): string | undefined => {
  const type = engine_type?.toLowerCase();
  if (type && type !== 'electric') return type;
  const categoryName = category?.toLowerCase() ?? '';
  if (categoryName === 'airliner') return 'jet';
  return ['piston', 'turboprop', 'jet'].find((kind) => categoryName.includes(kind));
};

const koreanJets: readonly (readonly string[])[] = [
  [],
  ['HL71nn'],
  ['HL72nn', 'HL75nn', 'HL77nn', 'HL80nn', 'HL82nn', 'HL83nn', 'HL85nn', 'HL87nn'],
  ['HL73nn'],
  ['HL74nn', 'HL76nn', 'HL84nn', 'HL86nn'],
];

const koreanPatterns = (kind: string | undefined, engines: number): readonly string[] => {
  if (kind === 'piston') return [engines === 1 ? 'HL1pnn' : 'HL2pnn'];
  if (kind === 'turboprop' && engines <= 4) return [`HL5${engines}nn`];
  return kind === 'jet' ? (koreanJets[engines] ?? []) : [];
};

/**
 * Returns the letter after "D-" in a German registration. It depends on the weight, and for light aircraft also on the engines.
 */
const germanClass = (kg: number, engines: number): string => {
  if (kg > 20_000) return 'A';
  if (kg > 14_000) return 'B';
  if (kg > 5_700) return 'C';
  if (engines === 1) return kg > 2_000 ? 'F' : 'E';
  return kg > 2_000 ? 'I' : 'G';
};

const austrianClass = (kg: number, engines: number, seats: number): string => {
  if (kg > 20_000) return 'L';
  if (kg > 14_000) return 'H';
  if (kg > 5_700) return 'G';
  if (engines > 1) return 'F';
  if (kg > 2_000) return 'E';
  return seats > 3 ? 'D' : 'A';
};

const swissClass = (kg: number, engines: number, kind: string | undefined): string => {
  if (kg > 15_000) return 'J';
  if (kind === 'jet') return 'V';
  if (kg > 5_700) return 'A';
  return engines > 1 ? 'L' : 'K';
};

const vietnameseClasses: Readonly<Record<string, string>> = { jet: 'A', turboprop: 'B', piston: 'C' };
const dronePatterns: Readonly<Record<string, string>> = { KR: 'HLdnnU', DE: 'D-Uaaa', AT: 'OE-Yaa' };

/**
 * Returns the patterns of a country whose marks depend on the aircraft. The list is empty when too little is known of the
 * aircraft.
 */
const patternsByAircraft = (country: string, aircraft: AircraftDetails): readonly string[] => {
  const engines = aircraft.engine_count ?? 0;
  if (!Number.isInteger(engines) || engines < 1) return [];

  const drone = aircraft.category?.toLowerCase() === 'drone' ? dronePatterns[country] : undefined;
  if (drone) return [drone];
  const kind = engineKind(aircraft);
  if (country === 'KR') return koreanPatterns(kind, engines);
  if (country === 'VN') return [`VN-${vietnameseClasses[kind ?? ''] ?? 'D'}nnn`];

  const kg = (aircraft.mtow_lbs ?? 0) * KG_PER_LB;
  if (!(kg > 0 && kg < Number.POSITIVE_INFINITY)) return [];
  if (country === 'DE') return [`D-${germanClass(kg, engines)}aaa`];
  if (country === 'AT') {
    return [`OE-${austrianClass(kg, engines, (aircraft.max_pax ?? 0) + (aircraft.crew_required ?? 1))}aa`];
  }
  return [`HB-${swissClass(kg, engines, kind)}aa`];
};

/**
 * Returns the patterns that the aircraft's registration can have, or throws when there are none. `country` is what
 * `registrationJurisdiction` returns.
 */
export const patternsFor = (country: string, aircraft: AircraftDetails = {}): readonly string[] => {
  if (UNRESOLVED_REGISTRATION_JURISDICTIONS.includes(country)) throw new RegistrationError('UNRESOLVED_JURISDICTION', country);
  if (FRENCH_OVERSEAS_COUNTRIES.includes(country)) return ['F-Oaaa'];
  const known = Object.hasOwn(REG_MAP, country) ? REG_MAP[country] : undefined;
  if (!known) throw new RegistrationError('UNKNOWN_COUNTRY', country);

  const patterns = known.length > 0 ? known : patternsByAircraft(country, aircraft);
  if (patterns.length === 0) throw new RegistrationError('AIRCRAFT_DETAILS_REQUIRED', country);
  return patterns;
};

const ATTEMPTS = 100;

export const generateRegistration = (
  countryCode: string,
  aircraft: AircraftDetails | undefined,
  marksInUse: ReadonlySet<string>,
  { rng }: { readonly rng: () => number },
): string => {
  const country = registrationJurisdiction(countryCode);
  const patterns = patternsFor(country, aircraft);
  const wildcards: Readonly<Record<string, string>> = {
    // Japanese marks don't contain an S.
    a: country === 'JP' ? LETTERS.replace('S', '') : LETTERS,
    n: '0123456789',
    d: '123456789',
    p: '01234567',
  };
  const pick = (choices: string | readonly string[]): string => choices[Math.floor(rng() * choices.length)] ?? '';

  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const mark = pick(patterns).replace(/[andp]/g, (wildcard) => pick(wildcards[wildcard] ?? wildcard));
    const suffix = mark.slice(mark.lastIndexOf('-') + 1);
    if (!EMERGENCY_SUFFIXES.includes(suffix) && !marksInUse.has(mark)) return mark;
  }
  throw new RegistrationError('REGISTRATION_EXHAUSTED', country);
};
