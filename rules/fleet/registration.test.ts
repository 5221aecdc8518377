import { expect, test } from 'vitest';
import { generateRegistration, patternsFor } from './registration.ts';
import { REG_MAP } from './registrationMarksByCountry.ts';

/** Returns evenly spread numbers instead of random ones, so that every pattern and every letter is chosen. */
const evenRng = () => {
  let step = 0;
  return () => (step++ * 0.6180339887) % 1;
};
const none = new Set<string>();

const single = { category: 'Single Piston', engine_type: 'Piston', engine_count: 1, mtow_lbs: 2550 };
const jet = { category: 'Jet', engine_type: 'Jet', engine_count: 2, mtow_lbs: 22_000 };
const drone = { category: 'Drone', engine_count: 1 };

test.each([
  [' pr ', undefined, /^N[1-9]\d{4}$/],
  ['GP', undefined, /^F-O[A-Z]{3}$/],
  ['JP', undefined, /^JA[1-9]\d\d[A-HJ-NPRT-Z]$/],
  ['CA', undefined, /^C-[FG][A-Z]{3}$/],
  ['DE', { ...single, mtow_lbs: 4409 }, /^D-E[A-Z]{3}$/],
  ['DE', { ...single, mtow_lbs: 4410 }, /^D-F[A-Z]{3}$/],
  ['DE', drone, /^D-U[A-Z]{3}$/],
  ['AT', { ...single, mtow_lbs: 3307, max_pax: 3 }, /^OE-D[A-Z]{2}$/],
  ['AT', { ...single, mtow_lbs: 3307, max_pax: 2 }, /^OE-A[A-Z]{2}$/],
  ['CH', jet, /^HB-V[A-Z]{2}$/],
  ['LI', { ...jet, mtow_lbs: 35_274 }, /^HB-J[A-Z]{2}$/],
  ['KR', single, /^HL1[0-7]\d\d$/],
  ['KR', jet, /^HL(72|75|77|80|82|83|85|87)\d\d$/],
  ['KR', { ...jet, category: 'Turboprop', engine_type: 'Turboprop' }, /^HL52\d\d$/],
  ['VN', { ...single, engine_type: 'electric' }, /^VN-C\d{3}$/],
  ['VN', drone, /^VN-D\d{3}$/],
])(
  "an aircraft's registration follows the pattern for its country and type (country: %s, aircraft: %j, pattern: %s)",
  (country, aircraft, format) => {
    const rng = evenRng();
    for (let i = 0; i < 200; i++) expect(generateRegistration(country, aircraft, none, { rng })).toMatch(format);
  },
);

test.each([
  ['AQ', undefined, 'UNRESOLVED_JURISDICTION'],
  ['', undefined, 'UNKNOWN_COUNTRY'],
  ['constructor', undefined, 'UNKNOWN_COUNTRY'],
  ['DE', { ...single, mtow_lbs: null }, 'AIRCRAFT_DETAILS_REQUIRED'],
  ['KR', { ...jet, engine_count: 5 }, 'AIRCRAFT_DETAILS_REQUIRED'],
  ['VN', { ...single, engine_count: 2.5 }, 'AIRCRAFT_DETAILS_REQUIRED'],
])(
  "no registration is created if the country or the aircraft isn't known well enough (country: %s, aircraft: %j, error: %s)",
  (country, aircraft, code) => {
    expect(() => generateRegistration(country, aircraft, none, { rng: evenRng() })).toThrow(
      expect.objectContaining({ name: 'RegistrationError', code }),
    );
  },
);

test('every country has a registration pattern for an airliner', () => {
  const airliner = { ...jet, category: 'Airliner', mtow_lbs: 170_000 };
  for (const country of Object.keys(REG_MAP)) expect(patternsFor(country, airliner), country).not.toHaveLength(0);
});

test('a registration that is in use or sounds like a distress call is never chosen', () => {
  // These random numbers first give YA-PAN, which sounds like a distress call, and then YA-AAA.
  const draws = [0, 13, 0, 12, 0, 0, 0, 0].map((place) => (place + 0.5) / 23);
  expect(generateRegistration('AF', undefined, none, { rng: () => draws.shift() ?? 0 })).toBe('YA-AAA');

  const allOfKorea = new Set(Array.from({ length: 500 }, (_, i) => `P-${500 + i}`));
  expect(() => generateRegistration('KP', undefined, allOfKorea, { rng: evenRng() })).toThrow('REGISTRATION_EXHAUSTED (KP)');
});
