/*
 * Checks how an aircraft is identified from three sources: the reported title, type and model, a
 * small registry of known rows, and the evidence from installed files. Each case of the large
 * table goes through `decideAircraftIdentity`, and the resulting id and two flags are joined into
 * one string for comparison. The last test checks, with the same registry, which ids an identity
 * stands for by itself, without any evidence.
 */
import { expect, test } from 'vitest';
import {
  type AircraftEvidence,
  type AircraftIdentity,
  decideAircraftIdentity,
  type RegistryRow,
  registrySeed,
} from './identityRules.ts';

/**
 * The cases below expect AL011 or AL022 for this type and model, depending on title and origin.
 * Alone, they must give no id.
 */
const shared737 = { atcType: 'TT:ATCCOM.ATC_NAME BOEING.0.text', atcModel: 'TT:ATCCOM.AC_MODEL B738.0.text' };
const boeing = (model: string) => ({ atcType: 'ATCCOM.ATC_NAME BOEING.0.text', atcModel: `ATCCOM.AC_MODEL ${model}.0.text` });
/**
 * `Amphibian Cargo` in the title gives TP014, but `Cargo` without `Amphibian` still gives TP013,
 * so that word alone must not decide.
 */
const kodiak = { atcType: '$$:Kodiak 100', atcModel: 'KODIAK' };
const a380 = { title: 'Some livery', atcType: 'Airbus', atcModel: 'A380-800' };
const found = (...ids: string[]): AircraftEvidence => ({ ids, unresolved: false });
/**
 * For files of which at least one leads to no known aircraft. With `a380`, even the agreeing AL021
 * then gives no `register`.
 */
const unsure = (...ids: string[]): AircraftEvidence => ({ ids, unresolved: true });
const from = (...originIds: string[]): AircraftEvidence => ({ ids: originIds, unresolved: false, originIds });
/**
 * The type and model in the second row aren't enough for its AL026: a new title with the same two
 * gives `-`, and files that say AL025 win without a conflict.
 */
const registry: readonly RegistryRow[] = [
  { title: 'Cargo Eight', atcType: null, atcModel: null, aircraft_id: 'AL023' },
  { title: 'Old shuttle', atcType: 'BOMBARDIER', atcModel: 'CRJ700', aircraft_id: 'AL026' },
];

test.each<[string, AircraftIdentity, AircraftEvidence | null, string]>([
  ['a known title', { title: 'Cargo Eight' }, found('AL023'), 'AL022'],
  ['a known title, and files that say otherwise', { title: 'Cargo Eight' }, found('AL001'), 'AL022 conflict'],
  ['a title with a fixed meaning', { title: 'ATR 72-600 Freighter', atcType: 'ATR', atcModel: '72-600' }, null, 'TP012'],
  ['any other title of that maker', { title: 'Blue', atcType: ' atr ', atcModel: '42-600' }, null, 'TP010'],
  ['a signature alone', a380, null, 'AL021 register'],
  ['a signature and files that agree', a380, found('AL021'), 'AL021 register'],
  ['a signature and files that may know more', a380, unsure('AL021'), 'AL021'],
  ['a signature and files that say otherwise', a380, found('AL001'), 'AL021 conflict'],
  ['a signature of two aircraft', { title: 'Red', atcType: 'BOMBARDIER', atcModel: 'CRJ700' }, null, '-'],
  ['that one, and files that know', { title: 'Red', atcType: 'BOMBARDIER', atcModel: 'CRJ700' }, found('AL025'), 'AL025'],
  ['files that know two', { title: 'Red' }, found('AL025', 'AL026'), '-'],
  ['the shared signature alone', { title: 'Blue', ...shared737 }, null, '-'],
  ['the shared signature from one origin', { title: 'Blue', ...shared737 }, from('AL022'), 'AL022'],
  ['the shared signature from two origins', { title: 'Blue', ...shared737 }, from('AL011', 'AL022'), '- conflict'],
  ['a title of the newer one', { title: 'iFly 737-MAX8200 (197)', ...shared737 }, null, 'AL011'],
  ['a title of the newer one from the older', { title: 'iFly 737-MAX8', ...shared737 }, from('AL022'), '- conflict'],
  ['a business jet by its title', { title: 'iniBuilds Global Jet' }, null, 'JT007'],
  ['a business jet by its signature', { title: 'N1', atcType: 'iniBuilds', atcModel: 'GLEX' }, null, 'JT007'],
  ['a business jet with the signature of another', { title: 'iniBuilds Global Jet', atcType: 'Airbus' }, null, '- conflict'],
  ['a cargo version', { title: 'Kodiak 100 Amphibian Cargo, red', ...kodiak }, null, 'TP014'],
  ['its passenger version', { title: 'Kodiak 100 Cargo red', ...kodiak }, null, 'TP013'],
  ['its passenger version against its files', { title: 'Kodiak 100 red', ...kodiak }, found('AL001', 'TP013'), '-'],
  ['an airliner by title and model', { title: 'PMDG 777-200ER RR house', ...boeing('B772') }, null, 'AL030'],
  ['its freighter', { title: 'PMDG 777F', ...boeing('B77L') }, unsure('AL031'), 'AL031'],
  ['its freighter against its files', { title: 'PMDG 777F', ...boeing('B77L') }, unsure('AL030'), '-'],
])('%s', (_, identity, evidence, expected) => {
  const { id, register, conflict } = decideAircraftIdentity(identity, registry, evidence);
  // A missing id becomes `-`, and the flags follow in a fixed order: `AL021 conflict` has an id,
  // `- conflict` has none.
  expect([id ?? '-', ...(register ? ['register'] : []), ...(conflict ? ['conflict'] : [])].join(' ')).toBe(expected);
});

// The Global Jet with the type `Airbus`, a conflict in the table above, must give an empty list
// here, not JT007 for its title.
test.each<[AircraftIdentity, readonly string[]]>([
  [a380, ['AL021']],
  [{ title: 'iniBuilds Global Jet', atcType: 'Airbus' }, []],
  [{ title: 'Unheard of' }, []],
])('%j in a file stands for %j', (identity, ids) => expect(registrySeed(identity, registry)).toEqual(ids));
