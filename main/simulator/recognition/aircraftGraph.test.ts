import { expect, test } from 'vitest';
import { parseAircraftConfig } from './aircraftConfig.ts';
import { buildAircraftGraphAsync } from './aircraftGraph.ts';

const build = (files: readonly (readonly [vfs: string, text: string])[]) =>
  buildAircraftGraphAsync(
    files.map(([vfs, text]) => ({ path: `/packages/${vfs}`, vfs, data: parseAircraftConfig(text) })),
    ({ title }) => (title === 'Known' ? ['SP002'] : []),
  );

const plane = (folder: string): string => `SimObjects/Airplanes/${folder}/aircraft.cfg`;
const titled = (title: string): string => `[FLTSIM.0]\ntitle = "${title}"`;
const basedOn = (folder: string, title = 'Livery'): string => `${titled(title)}\n[VARIATION]\nbase_container = "..\\${folder}"`;

test('a configuration file is read as the simulator reads it', () => {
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
  expect(parseAircraftConfig(text)).toEqual({
    'fltsim.0': { title: 'Blue; white', name: 'Eve = 1' },
    general: { atc_type: 'Airbus' },
  });
});

test('thousands of lines in one section take moments', () => {
  const tags = Array.from({ length: 5000 }, (_, number) => `tag.${number} = x`);
  const before = process.cpuUsage();
  expect(Object.keys(parseAircraftConfig(['[TAGS]', ...tags].join('\n')).tags ?? {})).toHaveLength(5000);
  // Microseconds of work: by the clock it takes longer beside other programs.
  expect(process.cpuUsage(before).user).toBeLessThan(3_000_000);
});

test.each<[string, readonly (readonly [string, string])[], object | null]>([
  [
    'a livery of a known aircraft',
    [
      [plane('Paint'), basedOn('Base')],
      [plane('Base'), titled('Known')],
    ],
    { ids: ['SP002'], unresolved: false },
  ],
  [
    'a livery of a well-known add-on that is streamed',
    [[plane('Paint'), basedOn('iFly 737-MAX8')]],
    { ids: ['AL011'], unresolved: false, originIds: ['AL011'] },
  ],
  [
    'a new preset of a well-known family',
    [[plane('SWS_Kodiak_100\\presets\\sws\\new\\config'), titled('Livery')]],
    { ids: ['TP013'], unresolved: false, originIds: ['TP013'] },
  ],
  [
    'a preset with a rule of its own',
    [[plane('sws_kodiak_100/presets/sws/sws_kodiak_cargo_amphibian/config'), titled('Livery')]],
    { ids: ['TP014'], unresolved: false, originIds: ['TP014'] },
  ],
  ['a livery whose base is missing', [[plane('Paint'), basedOn('Gone')]], { ids: [], unresolved: true }],
  [
    'two that build on each other',
    [
      [plane('A'), basedOn('B')],
      [plane('B'), basedOn('A', 'Other')],
    ],
    { ids: [], unresolved: true },
  ],
  [
    'a base outside the aircraft',
    [
      [plane('Paint'), basedOn('../../x')],
      ['x/aircraft.cfg', titled('Known')],
    ],
    { ids: [], unresolved: true },
  ],
  [
    'two packages that disagree about the base',
    [
      [plane('Paint'), basedOn('Base')],
      [plane('Base'), titled('Known')],
      [plane('base'), titled('Else')],
    ],
    { ids: [], unresolved: true },
  ],
  ['a title that no file has', [[plane('Base'), titled('Known')]], null],
])('%s', async (_, files, evidence) => {
  expect((await build(files)).lookup({ title: 'Livery' })).toEqual(evidence);
});

test('a livery belongs to the presets that have the parts it needs', async () => {
  const family = 'SimObjects/Airplanes/Base/presets/maker';
  const graph = await build([
    [`${family}/one/config/aircraft.cfg`, titled('Known')],
    [`${family}/one/attachment.cfg`, '[INHERIT]\nbase = "../parts"'],
    [`${family}/parts/attachment.cfg`, '[TAGS]\ntag.0 = Wheels\ntag.1 = DOORS'],
    [`${family}/two/config/aircraft.cfg`, titled('Unknown')],
    ['SimObjects/Airplanes/Base/liveries/maker/blue/livery.cfg', '[SELECTION]\nrequired_tags = "doors, wheels"'],
    ['SimObjects/Airplanes/Base/liveries/maker/red/livery.cfg', '[SELECTION]\nrequired_tags = "floats"'],
  ]);
  const ofLivery = (liveryFolder: string) => graph.lookup({ title: 'Something', liveryFolder });
  expect(ofLivery('C:\\Packages\\SimObjects\\Airplanes\\BASE\\liveries\\maker\\blue\\livery.cfg')).toEqual({
    ids: ['SP002'],
    unresolved: false,
  });
  expect(ofLivery('simobjects/airplanes/base/liveries/maker/red')).toEqual({ ids: [], unresolved: true });
  expect(graph.describe({ title: 'Known', liveryFolder: 'simobjects/airplanes/base/liveries/maker/blue' })).toMatchObject({
    source: 'livery',
    requiredTags: ['doors', 'wheels'],
    candidates: [{ title: 'Known', originVfs: 'simobjects/airplanes/base/presets/maker/one/config/aircraft.cfg' }],
  });
});
