import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { CloudSaveTransferResult } from '../../../bridge/saves.ts';
import { createRequestContext } from '../../accountAndSaveOfRequest.ts';
import { createAccountSaveOwnership, type SignedInAccount } from '../../save/accountSaveOwnership.ts';
import { bootstrapGameProgress, writeGameProgress } from '../../save/gameProgressValues.ts';
import { deleteNoteOfLostRows, readTablesWithLostRows, rememberLostDatabase } from '../../save/restoreRowsLostByDamage.ts';
import { restoreSaveOfReturningPlayer } from '../../save/restoreSaveOfReturningPlayer.ts';
import { SAVE_NAMES } from '../../save/saveFiles.ts';
import { noteSaveSchemaVersion } from '../../save/saveSchemaVersion.ts';
import { createTemporarySave, type TemporarySave } from '../../save/testSave.ts';
import { simulateDiskFailures } from '../../sync/testSimulatedDiskFailures.ts';
import { createManualClock } from '../../testClock.ts';
import { createSaveUploaderAndRestorer } from './cloudSave.ts';
import type { CloudAuth } from './saveBackupHttpClient.ts';
import type { CloudDownload } from './uploadedSaveFormat.ts';

for (const output of ['log', 'warn'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
const places: TemporarySave[] = [];
beforeEach(() => void error.mockClear());
afterEach(() => {
  for (const place of places.splice(0)) place.remove();
});

/** Starts the game on a new computer, with this company and a server of its own. */
const startPlaying = (company: string) => {
  const place = createTemporarySave();
  places.push(place);
  const save = place.start();
  const server = {
    account: { google_sub: 'g7', account_id: 7 } as SignedInAccount | null,
    phase: 'READY',
    stored: { success: false } as CloudDownload,
    whileUploading: (): void => undefined,
  };
  const ownership = createAccountSaveOwnership(place.userData, () => server.account);
  ownership.saveAccountOwner();
  const requestContext = createRequestContext(ownership.currentAccountScope);
  const reconciled = requestContext.current();
  const uploadSaveToCloud = async (_auth: CloudAuth, slot: number, gameState: Uint8Array, flightLog: Uint8Array | null) => {
    expect(slot).toBe(1);
    server.stored = { success: true, revision: 4, gameState, flightLog };
    server.whileUploading();
    return { success: true, revision: 4 } as const;
  };
  const services = {
    save,
    getMasterDbPath: place.getMasterDbPath,
    ownership,
    requestContext,
    clock: createManualClock(),
    reconciledAccountContext: () => reconciled,
    authorityStatus: () => server,
    getCloudAuth: () => (server.account ? { google_sub: 'g7', save_token: 't7', baseUrl: '' } : null),
    uploadSaveToCloud,
    downloadSaveFromCloud: async () => server.stored,
  };
  save.getGameStateDb().prepare('INSERT INTO user_status (id, company_name) VALUES (1, ?)').run(company);
  save.getFlightLogDb().prepare('INSERT INTO flight_log (dep) VALUES (?)').run(company);

  const isReconciled = () => requestContext.isCurrent(reconciled);
  const read = () => [
    ...save.getGameStateDb().prepare('SELECT company_name, cloud_synced_revision FROM user_status').raw().all().flat(),
    save.getFlightLogDb().prepare('SELECT dep FROM flight_log').pluck().get(),
  ];
  const leftovers = () => readdirSync(place.saveDir).filter((name) => !/^(game_state|flight_log)\.db(-wal|-shm)?$/.test(name));
  return {
    place,
    save,
    server,
    ownership,
    requestContext,
    isReconciled,
    read,
    leftovers,
    takeUpWaitingSave: () => restoreSaveOfReturningPlayer(services),
    ...createSaveUploaderAndRestorer(services),
  };
};
type Player = ReturnType<typeof startPlaying>;
type Copy = CloudDownload & { readonly success: true };

const failed: CloudSaveTransferResult = { success: false };

/** A backup that another computer has uploaded. */
let copy: Copy;
beforeAll(async () => {
  const player = startPlaying('other');
  expect(await player.uploadCurrentCloudSnapshot()).toEqual({ success: true, revision: 4 });
  expect(player.read()).toEqual(['other', 4, 'other']);
  copy = player.server.stored as Copy;
});

test('a save that one computer has uploaded can be restored on another computer', async () => {
  const player = startPlaying('mine');
  player.server.stored = copy;
  const killed = ['.game_state.db.restore-77-1.bak-wal', 'game_state.pre-migration.77-1.db', 'flight_log.db.77-a1.tmp'];
  // If these sealed packages of the earlier company stayed, the game would use them later to mend a damaged save.
  const sealed = ['game_state.wldb', 'flight_log.wldb'];
  for (const leftover of [...killed, ...sealed]) writeFileSync(path.join(player.place.saveDir, leftover), '');
  expect(await player.restoreCloudSave(4)).toEqual({ success: true, revision: 4 });
  expect(player.read()).toEqual(['other', 4, 'other']);
  expect(player.leftovers()).toEqual([]);
  // The page may still send `game_progress` entries of the earlier save. They must not get into the restored save.
  expect(bootstrapGameProgress(player.save.getGameStateDb(), { wl_maint_3: '{}' }, true)).toEqual({});
  expect(await player.uploadCurrentCloudSnapshot()).toEqual(failed);
});

test.each<[string, (player: Player) => Promise<CloudSaveTransferResult>]>([
  ['uploaded', ({ uploadCurrentCloudSnapshot }) => uploadCurrentCloudSnapshot()],
  ['restored', ({ restoreCloudSave }) => restoreCloudSave()],
])(
  'a save that was uploaded or restored contains the revision of its backup, even if the write-ahead log is lost (a save that was %s)',
  async (_, transfer) => {
    const player = startPlaying('mine');
    player.server.stored = copy;
    expect(await transfer(player)).toMatchObject({ success: true });
    const left = new Sqlite(readFileSync(player.save.getSaveDbPath('game_state.db')).fill(1, 18, 20));
    expect(left.prepare('SELECT cloud_synced_revision FROM user_status').pluck().get()).toBe(4);
  },
);

/** For a long run: `ROUNDS=1000 npx vitest run main/serverLink/cloud`. */
const rounds = Number(process.env.ROUNDS ?? 15);

test('a save with one wrong byte can still be uploaded, and restored on another computer', async () => {
  const player = startPlaying('mine');
  const names = ['game_state.db', 'flight_log.db'] as const;
  const insert = player.save
    .getFlightLogDb()
    .prepare("INSERT INTO transaction_log (type, description, source_key) VALUES ('LOAN', '', ?)");
  for (let line = 0; line < 100; line += 1) insert.run(`${line} of a long name`.repeat(10));
  player.place.close();
  const contents = names.map((name) => readFileSync(player.save.getSaveDbPath(name)));
  const ask = ({ save }: Player): unknown => save.getFlightLogDb().prepare('SELECT COUNT(*) FROM transaction_log').pluck().get();

  for (let round = 0; round < rounds; round += 1) {
    player.place.close();
    const spoilt = round % 5 === 0 ? 0 : 1;
    const content = Buffer.from(contents[spoilt] ?? '');
    // The first three pages of the database stay intact. Without them and without a sealed package, the whole save may be lost.
    const at = Math.floor(4096 * 3 + Math.random() * (content.length - 4096 * 3));
    content[at] = (content[at] ?? 0) ^ (1 << Math.floor(Math.random() * 8));
    for (const [index, name] of names.entries()) {
      writeFileSync(player.save.getSaveDbPath(name), (index === spoilt ? content : contents[index]) ?? '');
    }
    const found = ask(player);
    const about = `${names[spoilt]}: ${at}`;
    player.save.getGameStateDb();
    // The game would fetch lost rows from the server before any upload. Here, the list of lost rows is just deleted instead.
    for (const name of names) deleteNoteOfLostRows(player.save.getSaveDbPath(name));
    expect(await player.uploadCurrentCloudSnapshot(), about).toMatchObject({ success: true });
    const other = startPlaying('other');
    other.server.stored = player.server.stored;
    expect(await other.restoreCloudSave(), about).toMatchObject({ success: true });
    expect(ask(other), about).toBe(found);
    places.pop()?.remove();
  }
});

test("a database row that has lost a required value is kept, and doesn't prevent the save from being uploaded", async () => {
  const player = startPlaying('mine');
  player.save.getGameStateDb().exec("INSERT INTO hired_employees (name, current_rating) VALUES ('Min', 'Jet')");
  player.place.close();
  const db = new Sqlite(player.save.getSaveDbPath('game_state.db'));
  db.unsafeMode(true).pragma('writable_schema = ON');
  const rename = db.prepare("UPDATE sqlite_master SET sql = replace(sql, ?, ?) WHERE name = 'hired_employees'");
  const [strict, lax] = ['current_rating TEXT NOT NULL', 'current_rating TEXT'];
  rename.run(strict, lax);
  db.pragma('writable_schema = RESET');
  db.exec('UPDATE hired_employees SET current_rating = NULL');
  db.pragma('writable_schema = ON');
  rename.run(lax, strict);
  db.close();
  const employees = player.save.getGameStateDb().prepare("SELECT current_rating FROM hired_employees WHERE name = 'Min'");
  expect(employees.pluck().all()).toEqual(['']);
  // The game asks the backup for what is lost before it replaces the backup.
  deleteNoteOfLostRows(player.save.getSaveDbPath('game_state.db'));
  expect(await player.uploadCurrentCloudSnapshot()).toMatchObject({ success: true });
});

test('restoring a backup that contains no flights keeps the flights on this computer', async () => {
  const player = startPlaying('mine');
  player.server.stored = { ...copy, flightLog: null };
  await player.restoreCloudSave();
  expect(player.read()).toEqual(['other', 4, 'mine']);
});

test.each<[string, (player: Player) => void]>([
  ['the state of the server is not in the save yet', ({ server }) => Object.assign(server, { phase: 'AUTHORITY_SYNC_PENDING' })],
  [
    'the save belongs to another account',
    ({ server }) => Object.assign(server, { account: { google_sub: 'g8', account_id: 8 } }),
  ],
  ['nobody is signed in', ({ server }) => Object.assign(server, { account: null })],
  ['the save has been replaced since', ({ requestContext }) => requestContext.invalidate()],
  ['lost flights have not come back yet', ({ save }) => rememberLostDatabase(save.saveDir, 'flight_log.db')],
  ['the save is closed', ({ save }) => save.finalizeAllSaves()],
  ['there is no game', ({ save }) => save.getGameStateDb().exec('DELETE FROM user_status')],
])("no backup is uploaded while the save is incomplete, closed or another account's (case: %s)", async (_why, change) => {
  const player = startPlaying('mine');
  change(player);
  expect(await player.uploadCurrentCloudSnapshot()).toEqual(failed);
  expect(player.server.stored).toEqual({ success: false });
});

test.runIf(existsSync('/proc/locks'))('after an upload, the save is still locked against other programs', async () => {
  const player = startPlaying('mine');
  expect(await player.uploadCurrentCloudSnapshot()).toMatchObject({ success: true });
  // `/proc/locks` may lack some locks while other programs lock files, so the test reads it until it is complete.
  await expect
    .poll(() => {
      const locks = readFileSync('/proc/locks', 'utf8');
      return SAVE_NAMES.filter((name) => locks.includes(`:${statSync(player.save.getSaveDbPath(name)).ino} `));
    })
    .toEqual(SAVE_NAMES);
});

test('an upload that is answered after a change of account does not change the save', async () => {
  const player = startPlaying('mine');
  player.server.whileUploading = player.requestContext.invalidate;
  expect(await player.uploadCurrentCloudSnapshot()).toEqual(failed);
  expect(player.read()).toEqual(['mine', 0, 'mine']);
});

/** Returns the backup with a change that the game would never make, as if somebody had forged it. */
const forge = (change: (db: Database) => void): Copy => {
  const place = createTemporarySave();
  places.push(place);
  const file = path.join(place.userData, 'forged.db');
  writeFileSync(file, place.cipher.decryptBuffer(Buffer.from(copy.gameState)));
  const db = new Sqlite(file);
  db.unsafeMode(true).pragma('writable_schema = ON');
  change(db);
  db.close();
  return { ...copy, gameState: place.cipher.encryptBuffer(readFileSync(file)) };
};

test('SQL commands that somebody has hidden in a backup never run', async () => {
  const player = startPlaying('mine');
  const written = path.join(player.place.userData, 'written');
  player.server.stored = forge((db) => {
    const places = "replace(sql, 'parked_icao TEXT', 'parked_icao TEXT NOT NULL DEFAULT ''RKSI''')";
    db.prepare(`UPDATE sqlite_master SET sql = ${places} || ? WHERE name = 'owned_aircraft'`).run(
      `; COMMIT; VACUUM INTO '${written}'`,
    );
  });
  expect(await player.restoreCloudSave()).toMatchObject({ success: true });
  expect(existsSync(written)).toBe(false);
  expect(player.read()).toEqual(['other', 4, 'other']);
});

test('triggers and views are removed from a backup before any query reads the backup', async () => {
  const player = startPlaying('mine');
  player.server.stored = forge((db) => {
    db.exec(`
      CREATE TRIGGER robbery AFTER UPDATE ON user_status BEGIN UPDATE user_status SET company_name = 'robbed'; END;
      CREATE VIEW endless AS WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i FROM n) SELECT max(i) FROM n;
    `);
  });
  expect(await player.restoreCloudSave()).toMatchObject({ success: true });
  expect(player.read()).toEqual(['other', 4, 'other']);
  const names = player.save.getGameStateDb().prepare("SELECT name FROM sqlite_master WHERE type IN ('trigger', 'view')");
  expect(names.pluck().all()).toEqual(['remember_deleted_server_notice']);
});

test.each<[string, () => Partial<Copy>]>([
  ['is older than the expected revision', () => ({ revision: 3 })],
  ['has no revision', () => ({ revision: Number.NaN })],
])('a backup is not restored if its revision is missing or older than expected (a backup that %s)', async (_how, change) => {
  const player = startPlaying('mine');
  player.server.stored = { ...copy, ...change() };
  expect(await player.restoreCloudSave(4)).toEqual(failed);
  expect(player.isReconciled()).toBe(true);
  expect(player.read()).toEqual(['mine', 0, 'mine']);
});

/** Returns the sealed database with one wrong bit at this offset. */
const spoil = (sealed: Uint8Array | null, at: number): Buffer => {
  const content = Buffer.from(sealed ?? '');
  content[at] = (content[at] ?? 0) ^ 1;
  return content;
};

test.each<[string, () => Partial<Copy>, unknown[]]>([
  ['in a byte', () => ({ gameState: spoil(copy.gameState, 9000) }), ['other', 4, 'other']],
  ['in the first byte of its encryption', () => ({ gameState: spoil(copy.gameState, 0) }), ['other', 4, 'other']],
  ['in its seal', () => ({ flightLog: spoil(copy.flightLog, 20) }), ['other', 4, 'other']],
  // If the backup's game state is useless, the game state of this computer stays. The server then brings it up to date.
  ['in its whole game state', () => ({ gameState: Buffer.alloc(9000) }), ['mine', 4, 'other']],
  ['in its whole flight log', () => ({ flightLog: Buffer.alloc(9) }), ['other', 4, 'mine']],
])('the undamaged part of a backup is restored (a backup damaged %s)', async (_how, damage, career) => {
  const player = startPlaying('mine');
  player.server.stored = { ...copy, ...damage() };
  expect(await player.restoreCloudSave(4)).toEqual({ success: true, revision: 4 });
  expect(player.read()).toEqual(career);
});

test('restoring a lost game state keeps the flights that were flown since the last backup', async () => {
  const player = startPlaying('mine');
  expect(await player.uploadCurrentCloudSnapshot()).toMatchObject({ success: true });
  player.save.getFlightLogDb().exec("INSERT INTO flight_log (dep) VALUES ('since')");
  player.place.close();
  rmSync(player.save.getSaveDbPath('game_state.db'));
  expect(await player.restoreCloudSave()).toMatchObject({ success: true });
  const flights = player.save.getFlightLogDb().prepare('SELECT dep FROM flight_log').pluck();
  expect(flights.all()).toEqual(['mine', 'since']);
});

test.each([
  ['of a newer program', 'UPDATE user_status SET save_schema_version = 99; DELETE FROM game_progress', 'INVALID_game_state.db'],
  ['without a game', 'DELETE FROM user_status', 'INVALID_game_state.db'],
  ['without the table of flights', 'DROP TABLE flight_log', 'INVALID_flight_log.db'],
])('an unusable backup is refused, and the save stays as it was (a backup %s)', async (_what, sql, reason) => {
  const player = startPlaying('mine');
  const { cipher, userData } = player.place;
  const alter = (sealed: Uint8Array): Buffer => {
    const dbPath = path.join(userData, 'altered.db');
    writeFileSync(dbPath, cipher.decryptBuffer(sealed));
    const db = new Sqlite(dbPath);
    db.exec(sql);
    db.close();
    return cipher.encryptBuffer(readFileSync(dbPath));
  };
  const { gameState, flightLog } = copy;
  player.server.stored = sql.includes('flight_log')
    ? { ...copy, flightLog: flightLog && alter(flightLog) }
    : { ...copy, gameState: alter(gameState) };
  expect(await player.restoreCloudSave()).toEqual(failed);
  expect(error).toHaveBeenCalledExactlyOnceWith('[cloudSave] 복구 실패', expect.stringContaining(reason));
  expect(player.read()).toEqual(['mine', 0, 'mine']);
  expect(player.leftovers()).toEqual([]);
});

test("a backup that an older version of the game has uploaded from this computer's save does not replace newer progress", async () => {
  const player = startPlaying('mine');
  const digest = createHash('sha256').update(copy.gameState).digest('hex');
  writeGameProgress(player.save.getGameStateDb(), 'wl_cloud_unanswered', digest);
  player.server.stored = copy;
  expect(await player.restoreCloudSave()).toEqual({ success: true, revision: 4 });
  expect(player.read()).toEqual(['mine', 4, 'mine']);
});

/** Signs in another player, whose backup contains no flights, like the backups of older versions. */
const makeRoomForAnother = async (player: Player): Promise<void> => {
  player.server.stored = { ...copy, flightLog: null };
  player.server.account = { google_sub: 'g8', account_id: 8 };
  expect(player.takeUpWaitingSave()).toBe(false);
  await player.restoreCloudSave();
  player.ownership.saveAccountOwner();
};

test('the save of one account is kept while another account plays, and their flight logs are not mixed', async () => {
  const player = startPlaying('mine');
  await makeRoomForAnother(player);
  expect(player.read()).toEqual(['other', 4, undefined]);
  player.server.account = { google_sub: 'g7', account_id: 7 };
  expect(player.takeUpWaitingSave()).toBe(true);
  expect(player.read()).toEqual(['mine', 0, 'mine']);
  expect(player.ownership.ownsCanonicalSave()).toBe(true);
  expect(readdirSync(path.join(player.place.saveDir, 'waiting'))).toEqual(['account-8']);
});

/** Returns the sealed game state without its company, as if the company had been lost before. */
const sealWithoutCompany = (sealed: Buffer, { save }: Player): Buffer => {
  const db = new Sqlite(save.cipher.decryptBuffer(sealed).fill(1, 18, 20));
  db.exec('DELETE FROM user_status');
  return save.cipher.encryptBuffer(db.serialize());
};
const sealRubbish = (_: Buffer, { save }: Player): Buffer => save.cipher.encryptBuffer(Buffer.alloc(9000, 'no save'));

test.each<[string, string, (sealed: Buffer, player: Player) => Buffer, unknown[]]>([
  ['one wrong byte', 'game_state', (sealed) => sealed.fill(~(sealed[5000] ?? 0), 5000, 5001), ['mine', 0, 'mine']],
  ['no first page', 'game_state', (sealed) => sealed.fill(0, 32, 4128), ['mine', 0, 'mine']],
  // In the next three cases, the restored save has no company. Only the server still has the company.
  ['no game state', 'game_state', () => Buffer.alloc(9), ['mine']],
  ['rubbish for its game state', 'game_state', sealRubbish, ['mine']],
  ['no company', 'game_state', sealWithoutCompany, ['mine']],
  ['no flight log', 'flight_log', () => Buffer.alloc(9), ['mine', 0, undefined]],
  ['rubbish for its flight log', 'flight_log', sealRubbish, ['mine', 0, undefined]],
])('a returning player gets back what is left of a damaged save (a save with %s)', async (_how, name, damage, career) => {
  const player = startPlaying('mine');
  await makeRoomForAnother(player);
  const folder = path.join(player.place.saveDir, 'waiting', 'account-7');
  const file = path.join(folder, `${name}.wldb`);
  writeFileSync(file, damage(readFileSync(file), player));
  player.server.account = { google_sub: 'g7', account_id: 7 };
  expect(player.takeUpWaitingSave()).toBe(true);
  expect(player.read()).toEqual(career);
  const kept = ['flight_log', 'game_state'].map((name) => expect.stringMatching(`^${name}\\.damaged`));
  expect(readdirSync(folder)).toEqual(kept);
});

test.each([
  ['flight_log', ['mine', 0, undefined]],
  ['game_state', ['mine']],
])(
  'a returning player gets back the rest of their save if the file %s was deleted while another account played',
  async (name, career) => {
    const player = startPlaying('mine');
    await makeRoomForAnother(player);
    rmSync(path.join(player.place.saveDir, 'waiting', 'account-7', `${name}.wldb`));
    player.server.account = { google_sub: 'g7', account_id: 7 };
    expect(player.takeUpWaitingSave()).toBe(true);
    expect(player.read()).toEqual(career);
    // The flights are noted as lost, because the copy on the game server may have more of them.
    expect(readTablesWithLostRows(player.save.getSaveDbPath('flight_log.db'))).toContain('flight_log');
  },
);

test('a save that has lost its company is still kept, with its flights, while another account plays', async () => {
  const player = startPlaying('mine');
  player.save.getGameStateDb().exec('DELETE FROM user_status');
  await makeRoomForAnother(player);
  player.server.account = { google_sub: 'g7', account_id: 7 };
  expect(player.takeUpWaitingSave()).toBe(true);
  expect(player.read()).toEqual(['mine']);
});

test('when the save of another account replaces an unreadable save, a copy of the unreadable save stays', async () => {
  const player = startPlaying('mine');
  player.save.getGameStateDb().exec('ALTER TABLE user_status RENAME TO hidden');
  await makeRoomForAnother(player);
  expect(readdirSync(path.join(player.place.saveDir, 'backups'))).toContainEqual(expect.stringMatching(/^game_state\.replaced/));
});

test('if the disk is full when a player returns, their save is restored later', async () => {
  const disk = simulateDiskFailures();
  const player = startPlaying('mine');
  await makeRoomForAnother(player);
  player.server.account = { google_sub: 'g7', account_id: 7 };
  disk.setFull(path.join(player.place.saveDir, '.game_state.db.restore'));
  expect(player.takeUpWaitingSave).toThrow('ENOSPC');
  disk.setFull(null);
  expect(player.takeUpWaitingSave()).toBe(true);
  expect(player.read()).toEqual(['mine', 0, 'mine']);
});

test("if a newer version of the game has written a returning player's save, the save is not opened, and stays as it is", async () => {
  const player = startPlaying('mine');
  const db = player.save.getGameStateDb();
  db.exec('UPDATE user_status SET save_schema_version = 99');
  noteSaveSchemaVersion(db, 99);
  await makeRoomForAnother(player);
  player.server.account = { google_sub: 'g7', account_id: 7 };
  expect(player.takeUpWaitingSave).toThrow('SAVE_UNREADABLE');
  expect(readdirSync(path.join(player.place.saveDir, 'waiting', 'account-7'))).toEqual(['flight_log.wldb', 'game_state.wldb']);
  expect(player.read()).toEqual(['other', 4, undefined]);
});

test('a backup that arrives after the save has been sealed is not restored', async () => {
  const player = startPlaying('mine');
  player.server.stored = copy;
  player.save.finalizeAllSaves();
  expect(await player.restoreCloudSave()).toEqual(failed);
  expect(player.isReconciled()).toBe(true);
  expect(readdirSync(player.place.saveDir)).toEqual(['flight_log.wldb', 'game_state.wldb']);
});

test('if the disk is too full for the backup, the answer says so, and the save stays as it is', async () => {
  const disk = simulateDiskFailures();
  const player = startPlaying('mine');
  player.server.stored = copy;
  disk.setFull(player.place.saveDir);
  expect(await player.restoreCloudSave()).toEqual({ success: false, isDiskFull: true });
  disk.setFull(null);
  expect(player.read()).toEqual(['mine', 0, 'mine']);
});
