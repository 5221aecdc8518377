/*
 * Runs the index of installed aircraft against real files in a temporary folder, to show what it
 * finds, what it reads again and how it copes with damaged files. A test puts add-ons into
 * `community` with `install` and then calls `index`, which builds a new service each time. What
 * one call learns reaches the next through the cache file under `home`, so a second call acts as a
 * restart of the program. The last test needs no add-ons: it checks how the simulator's settings
 * lead to their folders.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { createAircraftIndexService } from './aircraftIndex.ts';
import { discoverAircraftRoots } from './simulatorAddOnFolders.ts';

let home: string;
let community: string;
// Vitest runs the returned function after each test, so no add-on or cache file reaches the next
// test.
beforeEach(() => {
  home = mkdtempSync(path.join(tmpdir(), 'aircraft-index-'));
  community = path.join(home, 'Community');
  mkdirSync(community);
  return () => rmSync(home, { recursive: true });
});

const write = (file: string, text: string): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, text);
};
/** Installs an add-on, and returns the path of its configuration file. */
const install = (name: string, title: string, listed = [`SimObjects\\Airplanes\\${name}\\aircraft.cfg`]): string => {
  const folder = path.join(community, name);
  const config = path.join(folder, 'SimObjects', 'Airplanes', name, 'aircraft.cfg');
  write(config, `[FLTSIM.0]\ntitle = ${title}`);
  write(path.join(folder, 'manifest.json'), '{}');
  // The layout names files relative to the add-on's folder. By default it uses backslashes, while
  // the test with the outside file uses slashes.
  write(path.join(folder, 'layout.json'), JSON.stringify({ content: listed.map((file) => ({ path: file })) }));
  return config;
};

/** Reads the installed aircraft, as the program does at each start. */
const index = async (roots = [community]) => {
  // `seed` invents an id from the title, so "Blue" must come back as "id of Blue", without any
  // real catalogue.
  const updated = vi.fn();
  const service = createAircraftIndexService({
    cachePath: path.join(home, 'data', 'aircraft-index.json'),
    roots: async () => roots,
    seed: ({ title }) => [`id of ${title}`],
    updated,
    logger: { info: () => undefined, warn: () => undefined },
  });
  expect(service.notice({ title: 'Blue' })).toBe('scanning');
  // Two calls at once must share one run, so `updated` is expected once and not twice.
  await Promise.all([service.start(), service.start()]);
  expect(updated).toHaveBeenCalledTimes(1);
  expect([service.ready, service.notice({ title: 'Blue' })]).toEqual([true, 'unrecognized']);
  return { ...service.diagnostics(), find: (title: string) => service.lookup({ title })?.ids };
};

test('after a restart, only add-on files that have changed are read again', async () => {
  const blue = install('blue', 'Blue');
  install('red', 'Red');
  // A folder with a manifest but no layout counts neither as a package nor as a failure: the phase
  // stays "complete" with 2 packages.
  write(path.join(community, 'scenery', 'manifest.json'), '{}');
  const first = await index();
  // Each of the two aircraft has a manifest, a layout and a configuration file: 2 × 3 = 6 files
  // read.
  expect(first).toMatchObject({ phase: 'complete', packages: 2, configs: 2, stats: { filesRead: 6, configsReused: 0 } });
  expect(first.find('Blue')).toEqual(['id of Blue']);

  expect(await index()).toMatchObject({ phase: 'complete', stats: { filesRead: 0, configsReused: 2 } });

  write(blue, '[FLTSIM.0]\ntitle = Gray');
  // "Gray" is as long as "Blue", so the size of the file doesn't change. Setting the time to one
  // second after the epoch makes sure that the modification time does, however quickly the test
  // runs.
  utimesSync(blue, 1, 1);
  const changed = await index();
  expect(changed.stats).toMatchObject({ filesRead: 1, configsReused: 1 });
  expect([changed.find('Blue'), changed.find('Gray')]).toEqual([undefined, ['id of Gray']]);
  // Writing the cache must leave no temporary file beside it.
  expect(readdirSync(path.join(home, 'data'))).toEqual(['aircraft-index.json']);
});

test('a broken add-on is ignored until its files can be read again', async () => {
  install('blue', 'Blue');
  // Three steps up from `red/SimObjects/Airplanes/red` is the add-on's own folder, where its
  // layout lies.
  const red = path.join(path.dirname(install('red', 'Red')), '../../../layout.json');
  const layout = readFileSync(red, 'utf8');
  await index();
  // This is still valid JSON, but `content` isn't a list, so the check of the layout's shape must
  // catch it. The broken add-on still counts as a package, though its title is no longer found.
  write(red, '{"content": 1}');
  const broken = await index();
  expect(broken).toMatchObject({ phase: 'partial', packages: 2, failures: [{ error: 'INDEX_INVALID_LAYOUT' }] });
  expect([broken.find('Blue'), broken.find('Red')]).toEqual([['id of Blue'], undefined]);
  write(red, layout);
  expect((await index()).find('Red')).toEqual(['id of Red']);
});

test("an add-on's files are ignored if they lie outside its folder or are too large", async () => {
  write(path.join(home, 'aircraft.cfg'), '[FLTSIM.0]\ntitle = Outside');
  // The first two steps up lead back to the folder `blue`, the third to `Community` and the fourth
  // to `home`, where the file with the title "Outside" lies.
  install('blue', 'Blue', ['SimObjects/Airplanes/../../../../aircraft.cfg']);
  // One character above the limit of 2,000,000 fails, and exactly the limit is still read. All
  // characters are ASCII, so characters and bytes are the same number here.
  write(install('large', 'Large'), '['.padEnd(2_000_001));
  write(install('largest', 'x'), '[fltsim.0]\ntitle=Largest'.padEnd(2_000_000));
  const run = await index();
  expect([run.find('Outside'), run.find('Largest')]).toEqual([undefined, ['id of Largest']]);
  expect(run.failures).toEqual([{ path: path.join(community, 'large'), error: 'INDEX_FILE_TOO_LARGE' }]);
});

test("stored data on the add-ons are kept while the simulator or the add-ons' folder is missing", async () => {
  install('blue', 'Blue');
  await index();
  // Without roots, the stored package is kept but marked as unavailable. Its title can't be found
  // meanwhile, yet the next normal start reads 0 files.
  const gone = await index([]);
  expect(gone).toMatchObject({ phase: 'failed', error: 'MSFS_INSTALL_PATH_NOT_FOUND', packages: 1 });
  expect(gone.find('Blue')).toBeUndefined();
  expect(await index()).toMatchObject({ stats: { filesRead: 0 } });
  // `Community2024` was never created, so one of the two folders can't be read. That makes the
  // result partial without losing the package from the other.
  expect(await index([community, path.join(home, 'Community2024')])).toMatchObject({ phase: 'partial', packages: 1 });
});

// The first case turns the stored title into a number, the second replaces the first entry under
// `data` with null. Both leave valid JSON, so parsing alone wouldn't notice the damage.
test.each([
  ['"Blue"', '1'],
  [/("data":\{"[^"]*":)\{[^}]*\}/, '$1null'],
])('if the cache of installed aircraft is damaged, all files are read again (damaged part: %s)', async (sound, damaged) => {
  install('blue', 'Blue');
  await index();
  const file = path.join(home, 'data', 'aircraft-index.json');
  const cache = readFileSync(file, 'utf8');
  writeFileSync(file, cache.replace(sound, damaged));
  // `replace` returns the text unchanged if it finds nothing. This line then shows that the cache
  // was never damaged, for example after a change of its format.
  expect(readFileSync(file, 'utf8')).not.toBe(cache);
  expect((await index()).stats).toMatchObject({ filesRead: 3 });
});

test("the add-ons' folders are found through the simulator's settings", async () => {
  // Indentation, a space after the closing quote and Windows line ends must all be accepted. Only
  // the first path in a file counts, so "E:/Other" must not appear. Both editions name the same
  // folder, which must be listed once.
  const settings = 'Version 66\r\n  InstalledPackagesPath "D:/Sim Packages" \r\nInstalledPackagesPath "E:/Other"\r\n';
  write(path.join(home, 'Microsoft Flight Simulator 2024', 'UserCfg.opt'), settings);
  write(path.join(home, 'Packages/Microsoft.Limitless_8wekyb3d8bbwe/LocalCache/UserCfg.opt'), settings);
  const roots = ['Community', 'Community2024'].map((name) => path.join('D:/Sim Packages', name));
  expect(await discoverAircraftRoots({ APPDATA: home, LOCALAPPDATA: home })).toEqual(roots);
  expect(await discoverAircraftRoots({ APPDATA: path.join(home, 'nothing') })).toEqual([]);
});
