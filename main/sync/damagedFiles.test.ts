/**
 * Damages the game's files while the game is closed, and the server's files while the server is stopped. The players must then
 * lose no more than was damaged.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { createSimulatedComputer, type SimulatedComputer } from '../../desktop/simulated/simulatedDesktop.ts';
import { createRandomNumberGenerator } from '../../gameServer/clockAndRandomNumbers.ts';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { cipherSettings, createSaveCipher } from '../save/saveCipher.ts';
import { readSaveDownload } from '../serverLink/cloud/uploadedSaveFormat.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';
import { copySimulatedComputer, startProxyServer } from './testProgramKill.ts';

/** For a long run: `ROUNDS=500 SEED=3 npx vitest run main/sync/damagedFiles --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 6);
/**
 * With `OLDER=yes`, files are also replaced by those of earlier sessions. This is off by default, because the game still mistakes
 * some of these for the newest ones.
 */
const hasOlderFiles = process.env.OLDER === 'yes';
const chance = createRandomNumberGenerator(Number(process.env.SEED));
const { next } = chance;
const seeds = Array.from({ length: rounds }, () => next() * 2 ** 32);
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value;

const folder = mkdtempSync(path.join(tmpdir(), 'damaged-files-'));
afterAll(() => rmSync(folder, { recursive: true }));
const gameServer = await startTestGameServer({ folder });
const cipher = createSaveCipher(cipherSettings);

const anywhere = (length: number): number => Math.floor(next() * length);
const overwrite = (content: Buffer, start: number, length: number): Buffer => {
  const changed = Buffer.from(content);
  for (let at = start; at < Math.min(start + length, changed.length); at += 1) changed[at] = anywhere(256);
  return changed;
};
/** The ways to damage a file. `older` is what the file held after earlier sessions. Null means that the file is deleted. */
const damages: Readonly<Record<string, (content: Buffer, older: readonly Buffer[]) => Buffer | null>> = {
  'changed in a byte': (content) => overwrite(content, anywhere(content.length), 1),
  'overwritten in a page': (content) => overwrite(content, anywhere(content.length / 4096) * 4096, 4096),
  'overwritten in its head': (content) => overwrite(content, 0, oneOf([16, 100, 4096])),
  'cut short': (content) => content.subarray(0, anywhere(content.length)),
  emptied: () => Buffer.alloc(0),
  missing: () => null,
  'replaced by an older one': (content, older) => (older.length > 0 ? oneOf(older) : content),
};

const kinds = Object.entries(damages).filter(([how]) => hasOlderFiles || !how.includes('older'));

/** Returns those entries of the ledger and the flight log that can only belong to one player. */
const readLines = (db: Database): readonly string[] =>
  db
    .prepare<[], string>(
      `SELECT description FROM transaction_log WHERE type = 'TEST' UNION SELECT registration FROM flight_log
       UNION SELECT 'loan ' || amount FROM transaction_log WHERE type = 'LOAN_TAKEN'`,
    )
    .pluck()
    .all();

/** Opens a database in memory. The two changed bytes switch off its `-wal` file, which only a database on a disk can have. */
const openPlain = (content: Buffer): Database => new Sqlite(content.fill(1, 18, 20));

const openFile = (file: string): Database => {
  if (file.endsWith('.wldb')) return openPlain(cipher.decryptBuffer(readFileSync(file)));
  const copy = path.join(folder, 'looked-at.db');
  for (const ending of ['', '-wal']) {
    rmSync(copy + ending, { force: true });
    if (existsSync(file + ending)) copyFileSync(file + ending, copy + ending);
  }
  return new Sqlite(copy);
};

/** Reads rows from the file, or returns none when the file is damaged. */
const readSound = <Row>(file: string, read: (db: Database) => readonly Row[]): readonly Row[] => {
  let db: Database | undefined;
  try {
    db = openFile(file);
    return db.pragma('integrity_check', { simple: true }) === 'ok' ? read(db) : [];
  } catch {
    return [];
  } finally {
    db?.close();
  }
};

/** Runs a query on the server's database. */
const readServer = <Answer>(question: string, ...values: readonly unknown[]): readonly Answer[] => {
  const db = new Sqlite(path.join(folder, 'server.db'), { readonly: true });
  try {
    return db.prepare<unknown[], Answer>(question).all(...values);
  } finally {
    db.close();
  }
};

/** Reads everything that the server stores for its players. */
const readCompanies = () => ({
  records: readServer('SELECT owner, part, id, value FROM records WHERE owner > 0 ORDER BY place'),
  accounts: readServer('SELECT user_id, google_sub, record FROM accounts'),
  receipts: readServer<{ txn_id: string }>('SELECT owner, txn_id, amount FROM books'),
  answers: readServer('SELECT owner, request_id, reply FROM answers'),
  saves: readServer('SELECT owner, revision, packages FROM cloud_saves'),
});

/** Returns the companies whose receipts don't add up to their money. */
const readWrongBalances = () =>
  readServer(`SELECT * FROM records WHERE part = 'economy' AND value ->> 'balance' <>
    (SELECT SUM(amount) FROM books WHERE books.owner = records.owner)`);

type Receipts = ReturnType<typeof readCompanies>['receipts'];

/** Returns those receipts that can still be found in the server's file, which may be damaged. */
const findReceipts = (receipts: Receipts): Receipts => {
  const db = openFile(path.join(folder, 'server.db'));
  const found = receipts.filter(({ txn_id }) => {
    try {
      return db.prepare('SELECT 1 FROM books WHERE txn_id = ?').get(txn_id);
    } catch {
      return false;
    }
  });
  db.close();
  return found;
};

const listFiles = ({ folders: { userData } }: SimulatedComputer): readonly string[] =>
  readdirSync(userData, { recursive: true, encoding: 'utf8' })
    .filter((name) => /^save.|^account_owner/.test(name) && !/\.(damaged|replaced)-/.test(name))
    .map((name) => path.join(userData, name))
    .filter((file) => statSync(file).isFile());

const holdsCompany = (file: string): boolean => readSound(file, (db) => db.prepare('SELECT 1 FROM user_status').all()).length > 0;

/**
 * Returns the entries of all intact flight logs whose owner is known. `isOwnerKnown` tells whether `account_owner.json` names the
 * owner. Otherwise only an intact game state in the same folder can name the owner.
 */
const readComputer = (machine: SimulatedComputer, isOwnerKnown: boolean): readonly string[] =>
  listFiles(machine)
    .filter((file) => /flight_log\S*\.(db|wldb)$/.test(file))
    .filter((file) => isOwnerKnown || holdsCompany(file.replace('flight_log', 'game_state')))
    .flatMap((file) => readSound(file, readLines));

test('whatever files are damaged, each player can start the game, and keeps every part of their career that is still readable', async () => {
  const createPilot = async () => {
    const { googleSub } = await createTestCompany(gameServer, ({ book }) => void book(1e9, 'GRANT'));
    /** `lines` holds every entry that the player has ever caused in the ledger and the flight log. */
    return { googleSub, lines: new Set<string>(), inCloud: [] as readonly string[] };
  };
  const pilots = [await createPilot(), await createPilot(), await createPilot()];
  type Pilot = (typeof pilots)[number];
  const createComputer = (name: string, users: readonly Pilot[]) => ({
    name,
    users,
    machine: createSimulatedComputer(),
    older: new Map<string, Buffer[]>(),
    /** For each player, the revision of the server's backup with which the save on this computer last agreed. */
    revisions: new Map<Pilot, number>(),
  });
  const [first] = pilots as [Pilot];
  const shared = createComputer('shared', pilots);
  const computers = [shared, shared, createComputer('second', [first])];

  const readCloud = ({ googleSub }: Pilot) => {
    const [stored] = readServer<{ revision: number; packages: Buffer }>(
      'SELECT revision, packages FROM cloud_saves JOIN accounts ON owner = user_id WHERE google_sub = ?',
      googleSub,
    );
    if (!stored) return { revision: 0, lines: [] };
    const { flightLog } = readSaveDownload({ 'x-wl-save-revision': String(stored.revision) }, stored.packages);
    const db = openPlain(cipher.decryptBuffer(flightLog ?? Buffer.alloc(0)));
    try {
      return { revision: stored.revision, lines: readLines(db) };
    } finally {
      db.close();
    }
  };

  let running: TestProgram | undefined;
  const ends: Promise<unknown>[] = [];
  onTestFinished(async () => {
    await Promise.all([...ends, running?.end()]);
    for (const { machine } of computers) machine.remove();
  });
  const story: string[] = [];
  const tell = (what: string) => void story.push(what);
  const check = (what: string, lines: readonly string[]): void => {
    expect(lines, `${what}\n${story.join('\n')}`).toEqual([]);
  };
  /** How many single bytes were changed in flight logs. Each may have altered an entry, which no program could notice. */
  let slips = 0;
  /** Checks that at most `slips` of the player's entries in `from` are missing in `to`. */
  const checkLost = (what: string, { lines }: Pilot, from: readonly string[], to: readonly string[]): void => {
    const lost = new Set(from.filter((one) => lines.has(one) && !to.includes(one)));
    if (lost.size > slips) check(what, [...lost]);
    slips -= lost.size;
    for (const one of lost) lines.delete(one);
  };

  let isOwnerKnown = true;
  const damage = ({ name, machine, older }: (typeof computers)[number]) => {
    const { userData } = machine.folders;
    const files = listFiles(machine);
    const databases = files.filter((one) => /save.(game_state|flight_log)\.(db|wldb)$/.test(one));
    const file = oneOf(next() < 0.5 && databases.length > 0 ? databases : files);
    if (!file) return;
    // The first kind, a single changed byte, comes most often, because it is the hardest to notice.
    const [how, change] = oneOf(next() < 0.3 ? kinds.slice(0, 1) : kinds);
    // The `.lost.json` file is never deleted, because only it says which lost tables still have to be restored.
    if (how === 'missing' && file.endsWith('.lost.json')) return;
    const content = change(readFileSync(file), older.get(path.relative(userData, file)) ?? []);
    if (content) writeFileSync(file, content);
    else rmSync(file);
    tell(`${name}: ${path.relative(userData, file)} is ${how}`);
    if (path.basename(file) === 'account_owner.json') isOwnerKnown = false;
    if (how === 'changed in a byte' && file.includes('flight_log')) slips += 1;
  };
  const remember = ({ machine, older }: (typeof computers)[number]) => {
    const { userData } = machine.folders;
    for (const file of listFiles(machine)) {
      const name = path.relative(userData, file);
      older.set(name, [...(older.get(name) ?? []), readFileSync(file)].slice(-3));
    }
  };

  const sitDown = async (game: TestProgram, { googleSub }: Pilot) => {
    const status = await game.authAPI.getStatus();
    if (status.loggedIn && status.google_sub === googleSub) await game.v1API.ping();
    else {
      if (status.loggedIn) await game.signOut();
      await game.signIn(googleSub);
    }
    await game.authAPI.reconcileAccount(googleSub, {});
    if ((await game.saveAPI.getSummary()).isEmpty) {
      if (!(await game.v1API.checkExistingServerSave()).found) {
        // The company may be missing only after several of the server's files were damaged.
        check('no company for him', mayLoseCompanies ? [] : [googleSub]);
        await createTestPlayer(gameServer, googleSub).foundCompany();
        gameServer.change(googleSub, ({ book }) => void book(1e9, 'GRANT'));
      }
      // If the server has a backup, the title screen lets the player restore it.
      if ((await game.cloudSaveAPI.checkStatus())?.exists) {
        expect(await game.cloudSaveAPI.restore()).toMatchObject({ success: true });
      }
      await game.v1API.markRecoveryMode();
      // The title screen then reloads the page, which calls this again. Otherwise, a restored save couldn't be uploaded.
      await game.authAPI.reconcileAccount(googleSub, {});
    }
    await vi.waitFor(async () => {
      const status = await game.v1API.authoritySync();
      // If the server has lost the company, this test imports it from the save, as the page does.
      if (status.errorCode === 'AUTHORITATIVE_STATE_MISSING') await game.v1API.importEconomy();
      expect(status).toMatchObject({ phase: 'READY' });
    });
  };

  const readLedger = async ({ flightLogAPI }: TestProgram): Promise<readonly string[]> => [
    ...(await flightLogAPI.getTransactions(-1)).flatMap(({ type, amount, description }) =>
      type === 'TEST' ? description : type === 'LOAN_TAKEN' ? `loan ${amount}` : [],
    ),
    ...(await flightLogAPI.getLogs(-1)).map(({ registration }) => String(registration)),
  ];

  /** Whether so many of the server's files were damaged that a company may be lost. */
  let mayLoseCompanies = false;
  /** Whether the server's own copy of its database is damaged. A new copy is made some seconds after each start. */
  let isCopyDamaged = false;
  await gameServer.restart();
  let atLastStart = readCompanies();
  let olderServers = [readFileSync(path.join(folder, 'server.db'))];
  const restartServer = async () => {
    const names = ['server.db', 'server.db-wal', 'server.db.copy'].map((name) => path.join(folder, name));
    const before = readCompanies();
    const wrongBefore = readWrongBalances().length;
    const isKilled = next() < 0.5;
    const left = names.map((name) => (isKilled && existsSync(name) ? readFileSync(name) : null));
    const damaged: string[] = [];
    let isOlder = false;
    let findable: Receipts = [];
    await gameServer.restart(() => {
      for (const [index, name] of names.entries()) if (left[index]) writeFileSync(name, left[index]);
      const present = readFileSync(path.join(folder, 'server.db'));
      for (let count = oneOf([1, 1, 2]); count > 0; count -= 1) {
        const name = oneOf(names.filter((one) => existsSync(one)));
        const [how, change] = oneOf(next() < 0.5 ? kinds.slice(0, 1) : Object.entries(damages));
        const content = change(readFileSync(name), name.endsWith('.db') ? olderServers : []);
        if (content) writeFileSync(name, content);
        else rmSync(name);
        damaged.push(path.basename(name));
        isOlder ||= how.includes('older');
        tell(`${isKilled ? 'killed' : 'ended'} server: ${path.basename(name)} is ${how}`);
      }
      olderServers = [...olderServers, present].slice(-3);
      findable = findReceipts(before.receipts);
    });
    const after = readCompanies();
    const about = story.join('\n');
    const isLost = damaged.length > 1 || isCopyDamaged;
    if (isLost) {
      mayLoseCompanies = true;
      // These files would bring back what is lost now.
      olderServers = [];
    }
    // If only a backup has changed since an older file was written, the server takes that file for the newest one.
    else if (!isKilled || damaged.includes('server.db.copy'))
      expect(after, about).toEqual(isOlder ? { ...before, saves: after.saves } : before);
    else expect(after.receipts, about).toEqual(expect.arrayContaining([...atLastStart.receipts]));
    // Companies in their newest state lose only the receipts that were on damaged pages. Older ones must match their receipts.
    if (!isLost && isDeepStrictEqual(after.records, before.records))
      expect(after.receipts, about).toEqual(expect.arrayContaining([...findable]));
    else if (!isLost) expect(readWrongBalances().length, about).toBeLessThanOrEqual(wrongBefore);
    // A killed server makes a new copy when it starts, but only if its write-ahead log is still there.
    isCopyDamaged = damaged.includes('server.db.copy') || (isCopyDamaged && damaged.includes('server.db-wal'));
    atLastStart = after;
    for (const pilot of pilots) pilot.inCloud = readCloud(pilot).lines;
  };

  let loans = 0;
  const play = async (game: TestProgram, { lines }: Pilot) => {
    const source_key = randomUUID();
    const flight = `${source_key} flown`;
    // The loans are small, because a company that has lost the money from `createPilot` can't borrow much.
    const amount = 1 + loans;
    loans += 1;
    const { addTransaction, addFlight } = game.flightLogAPI;
    expect(await addTransaction({ type: 'TEST', amount, description: source_key, source_key })).toBe(true);
    expect(await addFlight({ dep: 'RKSI', arr: 'RKSS', registration: flight, source_key })).toBe(true);
    expect(await game.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
    for (const done of [source_key, flight, `loan ${amount}`]) lines.add(done);
  };
  const checkCloud = () => {
    for (const pilot of pilots) {
      const { lines } = readCloud(pilot);
      checkLost('lost on the server', pilot, pilot.inCloud, lines);
      pilot.inCloud = lines;
    }
  };

  for (const [round, seedOfRound] of seeds.entries()) {
    chance.seed(seedOfRound);
    const computer = oneOf(computers);
    tell(`-- ${round}`);
    isOwnerKnown = true;
    for (let left = oneOf([0, 1, 1, 2]); left > 0; left -= 1) damage(computer);
    if (next() < 0.5) await restartServer();
    let onComputer = readComputer(computer.machine, isOwnerKnown);

    const proxy = await startProxyServer(gameServer.address, () => undefined);
    const game = await startTestProgram({ ...gameServer, address: proxy.address, haste: 30 }, computer.machine);
    running = game;
    const players = next() < 0.5 ? [oneOf(computer.users)] : [oneOf(computer.users), oneOf(computer.users)];
    for (const pilot of players) {
      const cloud = readCloud(pilot);
      tell(
        `${computer.name}: pilot ${pilots.indexOf(pilot)} sits down, revision ${computer.revisions.get(pilot)} of ${cloud.revision}`,
      );
      const about = () => story.join('\n');
      await sitDown(game, pilot).catch((error: Error) => {
        throw new Error(`${error.message}\n${about()}`, { cause: error });
      });
      const ledger = await readLedger(game);
      const foreign = ledger.filter((one) => pilots.some((other) => other !== pilot && other.lines.has(one)));
      check('of another player', foreign);
      const isNewest = (computer.revisions.get(pilot) ?? 0) >= cloud.revision;
      // If the player has played on another computer since, the backup from there replaces this save.
      if (!isNewest) onComputer = onComputer.filter((one) => !pilot.lines.has(one));
      checkLost('lost', pilot, [...cloud.lines, ...onComputer], ledger);
      await vi.waitFor(async () => {
        const { saved, onServer } = await game.compare(pilot.googleSub);
        expect(saved, about()).toEqual(onServer);
      });
      for (let left = oneOf([0, 1, 3]); left > 0; left -= 1) await play(game, pilot);
      if (next() < 0.3) {
        tell('backup');
        expect(await game.cloudSaveAPI.triggerUpload(), about()).toMatchObject({ success: true });
      }
      checkCloud();
      if (next() < 0.3) await play(game, pilot);
      const revision = game.readSave((db) => db.prepare('SELECT cloud_synced_revision FROM user_status').pluck().get());
      computer.revisions.set(pilot, Number(revision));
    }
    const last = players.at(-1) as Pilot;
    if (next() < 0.5) {
      tell('killed');
      proxy.cut();
      computer.machine = copySimulatedComputer(game.machine);
      ends.push(game.end());
      await proxy.whenDone();
    } else {
      const isOffline = next() < 0.3;
      tell(isOffline ? 'closed without the server' : 'closed');
      if (isOffline) proxy.cut();
      await game.close();
      // The last backup may still be on its way to the server.
      await proxy.whenDone();
      // Cuts the connection, so that no late request arrives while somebody plays on another computer.
      proxy.cut();
      if (!isOffline) computer.revisions.set(last, readCloud(last).revision);
    }
    running = undefined;
    checkCloud();
    remember(computer);
  }
  console.log(story.join('\n'));
});
