import { expect, test } from 'vitest';
import { type BriefInput, renderCompetitiveScenarioBrief } from './scenarioBrief.ts';

const variables = {
  issuer_name: '여행사',
  issuer_name_en: 'Blue Tours',
  required_pax: 40,
  subject_id: 'tour-group',
  subject_name: '단체',
  subject_name_en: 'Travel Agency Group Customers',
};
const input = (changes: object = {}, told: object | null = variables): BriefInput => ({
  templateId: 'competitive-charter-tour-group-001',
  missionType: 'Charter',
  language: 'en',
  generationVarsJson: told && JSON.stringify({ template_variables: told }),
  depAirport: { icao: 'RKSI', name: 'Incheon' },
  arrAirport: { icao: 'RJTT', name: 'Haneda', municipality: '  ' },
  ...changes,
});
const general = /^A one-time charter flight/;

test.each<[string, BriefInput, string, string, RegExp]>([
  ['whole', input(), 'Blue Tours', 'Tour Group Passengers / 40 passengers', /^Haneda.*Tour Group Passengers/s],
  [
    'under another name',
    input({}, { ...variables, subject_name_en: 'Guests' }),
    'Blue Tours',
    'Guests / 40 passengers',
    /Guests/,
  ],
  ['without an airport', input({ arrAirport: null }), 'Blue Tours', 'Tour Group Passengers / 40 passengers', general],
  ['for one', input({}, { ...variables, required_pax: 1 }), 'Blue Tours', 'Tour Group Passengers / 1 passenger', /^Haneda/],
  ['without a load', input({}, { ...variables, required_pax: '' }), 'Blue Tours', '—', general],
  [
    'without a client',
    input({}, { ...variables, issuer_name: ' ', issuer_name_en: undefined }),
    '—',
    'Tour Group Passengers / 40 passengers',
    general,
  ],
  [
    'with a Korean client',
    input({}, { ...variables, issuer_name_en: undefined }),
    '여행사',
    'Tour Group Passengers / 40 passengers',
    /Haneda/,
  ],
  ['without variables', input({}, null), '—', '—', general],
  [
    'of a template that nobody knows',
    input({ templateId: 'constructor' }),
    'Blue Tours',
    'Tour Group Passengers / 40 passengers',
    general,
  ],
])('a story %s', (_, told, client, payload, body) => {
  const brief = renderCompetitiveScenarioBrief(told);
  expect(brief).toMatchObject({ client, payload });
  expect(brief.body).toMatch(body);
});

test.each([
  ['ko', '정비소 / 부품 / 800kg'],
  ['en', 'Repair Shop / urgent aircraft parts / 800kg'],
  ['ja', '整備所 / 航空機用緊急部品 / 800kg'],
] as const)('goods are called by their id where the server tells only their Korean name: %s', (language, payload) => {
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
