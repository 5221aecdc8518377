import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test } from 'vitest';
import { takeOverGamesFromHomeFolder } from './takeOverGamesFromHomeFolder.ts';

/** Creates the folders of a player's saves. `games` maps each folder's name to the content of its `server.db`. */
const createPlaces = (games: Readonly<Record<string, string>>) => {
  const home = mkdtempSync(path.join(tmpdir(), 'earlier-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const fileIn = (place: string) => path.join(home, place, 'server', 'server.db');
  for (const [place, game] of Object.entries(games)) {
    mkdirSync(path.dirname(fileIn(place)), { recursive: true });
    writeFileSync(fileIn(place), game);
  }
  mkdirSync(path.join(home, 'played'), { recursive: true });
  writeFileSync(path.join(home, 'played', 'account_owner.json'), '{}');
  return {
    fileIn,
    start: (save: string) => {
      const [folder = '', usual = '', earlier = ''] = [save, 'usual', 'earlier'].map((place) => path.dirname(fileIn(place)));
      takeOverGamesFromHomeFolder(folder, usual, earlier);
    },
    read: () => {
      const places = ['earlier', 'usual', 'played', 'new'].filter((place) => existsSync(fileIn(place)));
      return Object.fromEntries(places.map((place) => [place, readFileSync(fileIn(place), 'utf8')]));
    },
  };
};

test.each([
  ['usual', { earlier: 'old' }, { usual: 'old' }],
  ['usual', { earlier: 'old', usual: 'newer' }, { earlier: 'old', usual: 'newer' }],
  ['usual', {}, {}],
  ['new', { earlier: 'old', usual: 'newer' }, { earlier: 'old', usual: 'newer' }],
  ['played', { earlier: 'old' }, { earlier: 'old', played: 'old' }],
  ['played', { usual: 'taken' }, { usual: 'taken', played: 'taken' }],
  ['played', { earlier: 'begun since', usual: 'taken' }, { earlier: 'begun since', usual: 'taken', played: 'taken' }],
  ['played', { earlier: 'old', played: 'newer' }, { earlier: 'old', played: 'newer' }],
])(
  "the default save takes over the server's files from an earlier version, and another save gets a copy if it was played before (save: %s, files found: %o)",
  (save, before, after) => {
    const places = createPlaces(before);
    places.start(save);
    expect(places.read()).toEqual(after);
  },
);

test("the server's files from an earlier version aren't moved while that version is still running", () => {
  const { fileIn, start, read } = createPlaces({ earlier: '' });
  const running = new Sqlite(fileIn('earlier'));
  running.exec('BEGIN EXCLUSIVE');
  expect(() => start('usual')).toThrow(expect.objectContaining({ code: 'SQLITE_BUSY' }));
  expect(read()).toEqual({ earlier: '' });
  running.close();
  start('usual');
  expect(read()).toEqual({ usual: '' });
});
