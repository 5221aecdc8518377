import { expect, test } from 'vitest';
import {
  type AircraftEvidence,
  type AircraftIdentity,
  decideAircraftIdentity,
  type KnownAircraftTitle,
  registrySeed,
} from './aircraftIdentityRules.ts';

const shared737 = { atcType: 'TT:ATCCOM.ATC_NAME BOEING.0.text', atcModel: 'TT:ATCCOM.AC_MODEL B738.0.text' };
const boeing = (model: string) => ({ atcType: 'ATCCOM.ATC_NAME BOEING.0.text', atcModel: `ATCCOM.AC_MODEL ${model}.0.text` });
const kodiak = { atcType: '$$:Kodiak 100', atcModel: 'KODIAK' };
const a380 = { title: 'Some livery', atcType: 'Airbus', atcModel: 'A380-800' };
const found = (...ids: string[]): AircraftEvidence => ({ ids, unresolved: false });
const unsure = (...ids: string[]): AircraftEvidence => ({ ids, unresolved: true });
const from = (...originIds: string[]): AircraftEvidence => ({ ids: originIds, unresolved: false, originIds });
const registry: readonly KnownAircraftTitle[] = [
  { title: 'Cargo Eight', atcType: null, atcModel: null, aircraft_id: 'AL023' },
  { title: 'Old shuttle', atcType: 'BOMBARDIER', atcModel: 'CRJ700', aircraft_id: 'AL026' },
];

test.each<[string, AircraftIdentity, AircraftEvidence | null, string]>([
  ['an aircraft is recognised by its known title', { title: 'Cargo Eight' }, found('AL023'), 'AL022'],
  [
    'an aircraft is recognised by its known title even if its files name another one',
    { title: 'Cargo Eight' },
    found('AL001'),
    'AL022 conflict',
  ],
  [
    'an ATR freighter is recognised by its title',
    { title: 'ATR 72-600 Freighter', atcType: 'ATR', atcModel: '72-600' },
    null,
    'TP012',
  ],
  [
    'an ATR with an unknown title is recognised by its model',
    { title: 'Blue', atcType: ' atr ', atcModel: '42-600' },
    null,
    'TP010',
  ],
  ['type and model are enough to recognise an aircraft and remember its title', a380, null, 'AL021 register'],
  ['a title is remembered if type, model and files mean the same aircraft', a380, found('AL021'), 'AL021 register'],
  ["a title isn't remembered while some of the aircraft's files are unclear", a380, unsure('AL021'), 'AL021'],
  ['an aircraft is recognised by type and model even if its files name another one', a380, found('AL001'), 'AL021 conflict'],
  [
    "an aircraft isn't recognised if two have the same type and model",
    { title: 'Red', atcType: 'BOMBARDIER', atcModel: 'CRJ700' },
    null,
    '-',
  ],
  [
    'the files decide between two aircraft with the same type and model',
    { title: 'Red', atcType: 'BOMBARDIER', atcModel: 'CRJ700' },
    found('AL025'),
    'AL025',
  ],
  ["an aircraft isn't recognised if its files name two", { title: 'Red' }, found('AL025', 'AL026'), '-'],
  ["a Boeing 737 isn't recognised by type and model, which two versions share", { title: 'Blue', ...shared737 }, null, '-'],
  ['a Boeing 737-800 is recognised by the add-on on which it is based', { title: 'Blue', ...shared737 }, from('AL022'), 'AL022'],
  [
    "a Boeing 737 isn't recognised if its files lead to two versions",
    { title: 'Blue', ...shared737 },
    from('AL011', 'AL022'),
    '- conflict',
  ],
  ['a Boeing 737 MAX is recognised by its title', { title: 'iFly 737-MAX8200 (197)', ...shared737 }, null, 'AL011'],
  [
    "a Boeing 737 isn't recognised if title and files name different versions",
    { title: 'iFly 737-MAX8', ...shared737 },
    from('AL022'),
    '- conflict',
  ],
  ['a business jet is recognised by its title', { title: 'iniBuilds Global Jet' }, null, 'JT007'],
  ['a business jet is recognised by its type and model', { title: 'N1', atcType: 'iniBuilds', atcModel: 'GLEX' }, null, 'JT007'],
  [
    "a business jet isn't recognised if its type is that of another aircraft",
    { title: 'iniBuilds Global Jet', atcType: 'Airbus' },
    null,
    '- conflict',
  ],
  [
    'the cargo version of the Kodiak is recognised by its title',
    { title: 'Kodiak 100 Amphibian Cargo, red', ...kodiak },
    null,
    'TP014',
  ],
  ['a Kodiak with any other title is the passenger version', { title: 'Kodiak 100 Cargo red', ...kodiak }, null, 'TP013'],
  [
    "a Kodiak isn't recognised if its files also name another aircraft",
    { title: 'Kodiak 100 red', ...kodiak },
    found('AL001', 'TP013'),
    '-',
  ],
  [
    'a Boeing 777 is recognised by title and model together',
    { title: 'PMDG 777-200ER RR house', ...boeing('B772') },
    null,
    'AL030',
  ],
  [
    'a Boeing 777 freighter is recognised by title and model together',
    { title: 'PMDG 777F', ...boeing('B77L') },
    unsure('AL031'),
    'AL031',
  ],
  [
    "a Boeing 777 freighter isn't recognised if its files name the passenger version",
    { title: 'PMDG 777F', ...boeing('B77L') },
    unsure('AL030'),
    '-',
  ],
])('an aircraft is identified by its title, type, model and files: %s', (_, identity, evidence, expected) => {
  const { id, register, conflict } = decideAircraftIdentity(identity, registry, evidence);
  expect([id ?? '-', ...(register ? ['register'] : []), ...(conflict ? ['conflict'] : [])].join(' ')).toBe(expected);
});

test.each<[AircraftIdentity, readonly string[]]>([
  [a380, ['AL021']],
  [{ title: 'iniBuilds Global Jet', atcType: 'Airbus' }, []],
  [{ title: 'Unheard of' }, []],
])("an aircraft's title, type and model are matched with catalogue ids (identity: %j, ids: %j)", (identity, ids) =>
  expect(registrySeed(identity, registry)).toEqual(ids),
);
