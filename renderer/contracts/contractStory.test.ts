/*
 * Checks that a contract's brief is either complete or falls back to something readable: a dash
 * for the client or the payload, and a general text for the body. The first test starts from a
 * complete charter contract and changes or removes values; the second renders a cargo contract in
 * three languages. Both build their input with `input`, which wraps the variables in JSON as the
 * server does.
 */
import { expect, test } from 'vitest';
import { type ContractStoryInput, renderCompetitiveScenarioBrief } from './contractStory.ts';

/**
 * `subject_name_en` holds the outdated English name of `tour-group`, so the brief is expected to
 * show `Tour Group Passengers` instead.
 */
const variables = {
  issuer_name: '여행사',
  issuer_name_en: 'Blue Tours',
  required_pax: 40,
  subject_id: 'tour-group',
  subject_name: '단체',
  subject_name_en: 'Travel Agency Group Customers',
};
/**
 * If `told` is null, so is the JSON. The arrival's `municipality` is blank, so the city in the
 * story falls back to `Haneda`.
 */
const input = (changes: object = {}, told: object | null = variables): ContractStoryInput => ({
  templateId: 'competitive-charter-tour-group-001',
  missionType: 'Charter',
  language: 'en',
  generationVarsJson: told && JSON.stringify({ template_variables: told }),
  depAirport: { icao: 'RKSI', name: 'Incheon' },
  arrAirport: { icao: 'RJTT', name: 'Haneda', municipality: '  ' },
  ...changes,
});
/**
 * Matches the general text for charters, and so shows that the template wasn't used.
 */
const general = /^A one-time charter flight/;

// After the input come the expected client, payload and body. If just the airport is unknown, the
// client and the payload are still shown, and the body alone becomes general.
test.each<[string, ContractStoryInput, string, string, RegExp]>([
  ['everything is known', input(), 'Blue Tours', 'Tour Group Passengers / 40 passengers', /^Haneda.*Tour Group Passengers/s],
  [
    'the server sends another name for the passengers',
    input({}, { ...variables, subject_name_en: 'Guests' }),
    'Blue Tours',
    'Guests / 40 passengers',
    /Guests/,
  ],
  [
    'the destination airport is unknown',
    input({ arrAirport: null }),
    'Blue Tours',
    'Tour Group Passengers / 40 passengers',
    general,
  ],
  [
    'there is only one passenger',
    input({}, { ...variables, required_pax: 1 }),
    'Blue Tours',
    'Tour Group Passengers / 1 passenger',
    /^Haneda/,
  ],
  ['the number of passengers is missing', input({}, { ...variables, required_pax: '' }), 'Blue Tours', '—', general],
  [
    'the client is missing',
    input({}, { ...variables, issuer_name: ' ', issuer_name_en: undefined }),
    '—',
    'Tour Group Passengers / 40 passengers',
    general,
  ],
  [
    'the client has only a Korean name',
    input({}, { ...variables, issuer_name_en: undefined }),
    '여행사',
    'Tour Group Passengers / 40 passengers',
    /Haneda/,
  ],
  ['the server sends no variables', input({}, null), '—', '—', general],
  [
    'the template is unknown',
    input({ templateId: 'constructor' }),
    'Blue Tours',
    'Tour Group Passengers / 40 passengers',
    general,
  ],
])('the text that describes a contract never contains an unfilled placeholder (%s)', (_, told, client, payload, body) => {
  const brief = renderCompetitiveScenarioBrief(told);
  expect(brief).toMatchObject({ client, payload });
  expect(brief.body).toMatch(body);
});

test.each([
  ['ko', '정비소 / 부품 / 800kg'],
  ['en', 'Repair Shop / urgent aircraft parts / 800kg'],
  ['ja', '整備所 / 航空機用緊急部品 / 800kg'],
] as const)('the game names goods in the language "%s", even if the server sends only their Korean name', (language, payload) => {
  // `cargo_type` has no English or Japanese variant here, so its name is looked up by `cargo_id`.
  // The owner is also the client, so the owner gets the client's translated name.
  const told = {
    issuer_name: '정비소',
    issuer_name_en: 'Repair Shop',
    issuer_name_ja: '整備所',
    cargo_owner_name: '정비소',
    cargo_id: 'aog-spares-aeroforge',
    cargo_type: '부품',
    required_cargo_kg: 800,
  };
  const cargo = { templateId: 'competitive-cargo-aog-parts-001', missionType: 'Cargo', language };
  expect(renderCompetitiveScenarioBrief(input(cargo, told)).payload).toBe(payload);
});
