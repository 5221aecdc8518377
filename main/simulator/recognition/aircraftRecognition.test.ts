/*
 * Checks how an aircraft is recognised by type, model and title, and when its title is stored for
 * later. Each test calls `open`, which connects the recognition to the game's real catalogue and
 * to a copy in memory of the table of titles, cut down to one row. The tests then compare what
 * `match` returns with what `rows` shows in that table. They call `end` last, to remove the
 * temporary folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, test, vi } from 'vitest';
import { createReferenceQueries } from '../../../reference/referenceQueries.ts';
import { createAircraftRecognition } from './aircraftRecognition.ts';

const databases = path.join(import.meta.dirname, '../../../DB');

const open = () => {
  // A copy of the game's own database, in memory.
  const matching = new Sqlite(new Sqlite(path.join(databases, 'aircraft_matching.db'), { readonly: true }).serialize());
  // The one row has an engine type but no aircraft, so storing the title has to update this row
  // and keep "jet".
  matching.exec("DELETE FROM aircraft_matching; INSERT INTO aircraft_matching (title, engineType) VALUES ('Long tail', 'jet')");
  const record = vi.fn();
  const pushToWindow = vi.fn();
  const userData = mkdtempSync(path.join(tmpdir(), 'recognition-'));
  const { aircraft } = createReferenceQueries(databases);
  const recognition = createAircraftRecognition({
    reference: { aircraft, getAircraftMatchingDb: () => matching },
    diagnostics: { localDiagnostics: { record } },
    userData,
    env: {},
    pushToWindow,
    clock: { now: () => 0 },
  });
  // SQLite then refuses each write on this connection but still reads, so storing a title throws
  // while the search goes on.
  const lock = () => matching.pragma('query_only = ON');
  const rows = () => matching.prepare('SELECT * FROM aircraft_matching').all();
  return { ...recognition, rows, lock, pushToWindow, end: () => rmSync(userData, { recursive: true }) };
};

test('an aircraft that was recognised by its type and model is later recognised by its title alone', () => {
  const { matchAircraftAtcType: match, rows, end } = open();
  expect(match('BOMBARDIER', 'Long tail', 'CRJ900')).toMatchObject({ matched: true, aircraft_id: 'AL026', score: 1 });
  expect(rows()).toEqual([
    {
      title: 'Long tail',
      atcType: 'BOMBARDIER',
      atcModel: 'CRJ900',
      engineType: 'jet',
      aircraft_id: 'AL026',
      snapshot_id: 'wl-app-auto',
      capturedAt: '1970-01-01T00:00:00.000Z',
    },
  ]);
  // Without type and model, only the title stored by the first call can lead to this aircraft.
  expect(match(null, 'Long tail')).toMatchObject({ aircraft_id: 'AL026' });
  end();
});

test("an aircraft is recognised even if its title can't be stored", () => {
  const { matchAircraftAtcType: match, rows, lock, end } = open();
  // 1000 characters are above the limit of 256, so the title is skipped before the database is
  // touched.
  expect(match('BOMBARDIER', 'x'.repeat(1000), 'CRJ900')).toMatchObject({ matched: true, aircraft_id: 'AL026' });
  expect(rows()).toHaveLength(1);
  lock();
  expect(match('BOMBARDIER', 'Long tail', 'CRJ900')).toMatchObject({ matched: true, aircraft_id: 'AL026' });
  end();
});

test("an aircraft's title isn't stored while the installed add-ons are still being read", async () => {
  const { matchAircraftAtcType: match, startAircraftIndex, rows, pushToWindow, end } = open();
  expect(match('x', ' ')).toMatchObject({ matched: false, notice: 'waiting', engine_count: 1 });
  // The search runs asynchronously, so the calls up to the `await` still meet an index that isn't
  // ready. With an empty `env` it finds no folder, but it reports its end all the same.
  startAircraftIndex();
  expect(match('BOMBARDIER', 'New', 'CRJ900')).toMatchObject({ aircraft_id: 'AL026' });
  expect(match('x', 'Unheard of')).toMatchObject({ notice: 'scanning' });
  expect(rows()).toHaveLength(1);
  await vi.waitFor(() => expect(pushToWindow).toHaveBeenCalledWith('aircraft:index-updated'));
  expect(match('x', 'Unheard of')).toMatchObject({ notice: 'unrecognized' });
  // The title belongs to one aircraft and the type to another, so no aircraft is returned.
  expect(match('Airbus', 'iniBuilds Global Jet')).toMatchObject({ notice: 'conflict' });
  // The same call as before now stores the title, because the index is ready.
  match('BOMBARDIER', 'New', 'CRJ900');
  expect(rows()).toHaveLength(2);
  end();
});
