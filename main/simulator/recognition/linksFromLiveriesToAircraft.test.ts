/*
 * Checks the way from configuration text to the known aircraft behind a livery. Small files are
 * written as strings, parsed with `parseAircraftConfig` and linked by `buildAircraftGraphAsync`,
 * and the finished graph is then asked by title or by livery folder. Only the title `Known` has a
 * catalogue id, so other ids in a result must come from the origin rules. The parser is also
 * checked by itself, for its text rules and its speed.
 */
import { expect, test } from 'vitest';
import { parseAircraftConfig } from './aircraftConfig.ts';
import { buildAircraftGraphAsync } from './linksFromLiveriesToAircraft.ts';

/**
 * Two entries with the same `vfs` act as one file in two add-ons, since the graph groups files by
 * that path in lower case.
 */
const build = (files: readonly (readonly [vfs: string, text: string])[]) =>
  buildAircraftGraphAsync(
    files.map(([vfs, text]) => ({ path: `/packages/${vfs}`, vfs, data: parseAircraftConfig(text) })),
    ({ title }) => (title === 'Known' ? ['SP002'] : []),
  );

const plane = (folder: string): string => `SimObjects/Airplanes/${folder}/aircraft.cfg`;
const titled = (title: string): string => `[FLTSIM.0]\ntitle = "${title}"`;
/**
 * The base is looked up from the folder of the file itself: `..\Base` in
 * `SimObjects/Airplanes/Paint` leads to `simobjects/airplanes/base/aircraft.cfg`. With `../../x`,
 * the way goes up three folders in all and ends at `x/aircraft.cfg`, outside `simobjects/`.
 */
const basedOn = (folder: string, title = 'Livery'): string => `${titled(title)}\n[VARIATION]\nbase_container = "..\\${folder}"`;

test('a configuration file is read without its comments and quotes, and its section and key names become lower case', () => {
  const text = `title=before any section
    [FLTSIM.0] ; the first
    Title = "Blue; white" ; in 2024
    ui_variation = "Blue"
    ; title = "Old"
    title_x = 1
    [General]\r
    ATC_TYPE=Airbus ;no quotes\r
    [AIRPLANE_GEOMETRY]
    title = "Wing"
    [fltsim.0]
    name = "Eve = 1"`;
  // `ui_variation`, `title_x` and the title in the geometry section are dropped. The second
  // `[fltsim.0]` adds to the first, and only the first `=` separates a name from its value.
  expect(parseAircraftConfig(text)).toEqual({
    'fltsim.0': { title: 'Blue; white', name: 'Eve = 1' },
    general: { atc_type: 'Airbus' },
  });
});

test('a section with thousands of lines is read in less than three seconds', () => {
  const tags = Array.from({ length: 5000 }, (_, number) => `tag.${number} = x`);
  const before = process.cpuUsage();
  expect(Object.keys(parseAircraftConfig(['[TAGS]', ...tags].join('\n')).tags ?? {})).toHaveLength(5000);
  // Processor time in microseconds. The time on the clock would also depend on other programs.
  expect(process.cpuUsage(before).user).toBeLessThan(3_000_000);
});

// Null and empty `ids` differ: null means that no file has the title, while `unresolved: true`
// without ids means that a file has it, but the way to a known aircraft breaks off.
test.each<[string, readonly (readonly [string, string])[], object | null]>([
  [
    'a livery leads to the known aircraft on which it is based',
    [
      [plane('Paint'), basedOn('Base')],
      [plane('Base'), titled('Known')],
    ],
    { ids: ['SP002'], unresolved: false },
  ],
  [
    "a livery leads to a well-known add-on even if that isn't installed",
    [[plane('Paint'), basedOn('iFly 737-MAX8')]],
    { ids: ['AL011'], unresolved: false, originIds: ['AL011'] },
  ],
  [
    'an unknown variant of a well-known aircraft leads to that aircraft',
    [[plane('SWS_Kodiak_100\\presets\\sws\\new\\config'), titled('Livery')]],
    { ids: ['TP013'], unresolved: false, originIds: ['TP013'] },
  ],
  [
    'a variant with a rule of its own can lead to another aircraft than the other variants in its folder',
    [[plane('sws_kodiak_100/presets/sws/sws_kodiak_cargo_amphibian/config'), titled('Livery')]],
    { ids: ['TP014'], unresolved: false, originIds: ['TP014'] },
  ],
  ['a livery without its base aircraft leads to no aircraft', [[plane('Paint'), basedOn('Gone')]], { ids: [], unresolved: true }],
  [
    'two aircraft that are based on each other lead to no known aircraft',
    [
      [plane('A'), basedOn('B')],
      [plane('B'), basedOn('A', 'Other')],
    ],
    { ids: [], unresolved: true },
  ],
  [
    'a livery whose base lies outside the aircraft folders leads to no aircraft',
    [
      [plane('Paint'), basedOn('../../x')],
      ['x/aircraft.cfg', titled('Known')],
    ],
    { ids: [], unresolved: true },
  ],
  [
    'a livery whose base aircraft differs between two add-ons leads to no aircraft',
    [
      [plane('Paint'), basedOn('Base')],
      [plane('Base'), titled('Known')],
      [plane('base'), titled('Else')],
    ],
    { ids: [], unresolved: true },
  ],
  ['a title that is in no file leads to nothing', [[plane('Base'), titled('Known')]], null],
])('the files of installed add-ons show which known aircraft a livery belongs to: %s', async (_, files, evidence) => {
  expect((await build(files)).lookup({ title: 'Livery' })).toEqual(evidence);
});

test('a livery is assigned to the aircraft variant that has all parts that the livery requires', async () => {
  const family = 'SimObjects/Airplanes/Base/presets/maker';
  // Variant `one` inherits the tags `wheels` and `doors` from `parts`, and variant `two` has none.
  // So the blue livery fits only `one`, and the red livery, which needs `floats`, fits neither.
  const graph = await build([
    [`${family}/one/config/aircraft.cfg`, titled('Known')],
    [`${family}/one/attachment.cfg`, '[INHERIT]\nbase = "../parts"'],
    [`${family}/parts/attachment.cfg`, '[TAGS]\ntag.0 = Wheels\ntag.1 = DOORS'],
    [`${family}/two/config/aircraft.cfg`, titled('Unknown')],
    ['SimObjects/Airplanes/Base/liveries/maker/blue/livery.cfg', '[SELECTION]\nrequired_tags = "doors, wheels"'],
    ['SimObjects/Airplanes/Base/liveries/maker/red/livery.cfg', '[SELECTION]\nrequired_tags = "floats"'],
  ]);
  // No file has the title `Something`, so the answer can only come from the livery folder.
  const ofLivery = (liveryFolder: string) => graph.lookup({ title: 'Something', liveryFolder });
  expect(ofLivery('C:\\Packages\\SimObjects\\Airplanes\\BASE\\liveries\\maker\\blue\\livery.cfg')).toEqual({
    ids: ['SP002'],
    unresolved: false,
  });
  expect(ofLivery('simobjects/airplanes/base/liveries/maker/red')).toEqual({ ids: [], unresolved: true });
  // `toMatchObject` ignores further fields, but the list must still hold exactly one candidate.
  expect(graph.describe({ title: 'Known', liveryFolder: 'simobjects/airplanes/base/liveries/maker/blue' })).toMatchObject({
    source: 'livery',
    requiredTags: ['doors', 'wheels'],
    candidates: [{ title: 'Known', originVfs: 'simobjects/airplanes/base/presets/maker/one/config/aircraft.cfg' }],
  });
});
