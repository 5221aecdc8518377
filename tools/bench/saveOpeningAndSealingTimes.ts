/** Measures how long a player with a long career waits for the save, at the start and at the end of the program. */
import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import type { SaveDatabaseAccess } from '../../main/save/saveDatabaseAccess.ts';
import { packagePathOf, type SaveName } from '../../main/save/saveFiles.ts';
import { createTemporarySave, type TemporarySave } from '../../main/save/testSave.ts';

const rounds = 9;

const timed = (run: () => void): number => {
  const startedAt = performance.now();
  run();
  return performance.now() - startedAt;
};

/** Writes an encrypted database of the save: a copy of the empty database, with the rows that `fill` adds. */
const writePackage = (save: TemporarySave, name: SaveName, fill: (db: Database) => void): void => {
  mkdirSync(save.saveDir, { recursive: true });
  const dbPath = path.join(save.saveDir, name);
  copyFileSync(save.getMasterDbPath(name), dbPath);
  const db = new Sqlite(dbPath);
  db.transaction(fill)(db);
  db.close();
  save.cipher.encryptFile(dbPath, packagePathOf(dbPath));
  rmSync(dbPath);
};

/** Runs `sql` once for each row, with the row's number in place of the question mark. */
const repeat = (db: Database, count: number, sql: string): void => {
  const insert = db.prepare(sql);
  for (let row = 0; row < count; row += 1) insert.run(row);
};

/** Writes a save as the first version of the game left it. To open it, the program must add all later columns and corrections. */
const writeOldCareer = (save: TemporarySave): void => {
  writePackage(save, 'game_state.db', (db) => {
    db.exec("INSERT INTO user_status (id, company_name, level) VALUES (1, 'Bench Air', 50)");
    repeat(db, 200, "INSERT INTO owned_aircraft (name, aircraft_id, category, status) VALUES (?, 'AL002', 'Airliner', '대기중')");
    const skills = JSON.stringify(
      Array.from({ length: 6 }, (_, slot) => ({ slot, skill_id: 'P01', name: '연료비 절감', val_c: 0.01 })),
    );
    repeat(
      db,
      300,
      `INSERT INTO hired_employees (employee_id, role, current_rating, status, hired_at, skills)
       VALUES (?, 'PILOT', 'Turboprop', 'STANDBY', '2026-01-01', '${skills}')`,
    );
  });
  writePackage(save, 'flight_log.db', (db) => {
    repeat(db, 20_000, "INSERT INTO transaction_log (amount, type, description) VALUES (?, 'MISSION_REWARD', 'RKSI → RJTT')");
    repeat(db, 5000, "INSERT INTO flight_log (net_earned, dep, arr, aircraft_id) VALUES (?, 'RKSI', 'RJTT', 'AL002')");
  });
};

/** Returns how long each operation took, in milliseconds: a list with one number for each round. */
export const timeSaveOpeningAndSealing = () => {
  const { log } = console;
  // Opening an old save prints what was corrected in it, which would bury the results.
  console.log = () => undefined;
  try {
    return timeRounds();
  } finally {
    console.log = log;
  }
};

const timeRounds = () => {
  const times = { upgrade: [] as number[], open: [] as number[], seal: [] as number[], encrypt: [] as number[] };
  for (let round = 0; round < rounds; round += 1) {
    const save = createTemporarySave();
    writeOldCareer(save);
    for (const list of [times.upgrade, times.open]) {
      const run = save.start();
      list.push(timed(() => openBoth(run)));
      run.finalizeAllSaves();
    }
    const { seal, encrypt } = timeSealing(save);
    times.seal.push(seal);
    times.encrypt.push(encrypt);
    save.remove();
  }
  return times;
};

const openBoth = (run: SaveDatabaseAccess): void => {
  run.ensureCanonicalSaveDir();
  run.getGameStateDb();
  run.getFlightLogDb();
};

/**
 * Measures how long the program takes to seal a 50 MB database when it ends and, to compare, how long it takes only to encrypt
 * the database and write it.
 */
const timeSealing = (save: TemporarySave): { seal: number; encrypt: number } => {
  writePackage(save, 'flight_log.db', (db) => {
    repeat(db, 12_500, `INSERT INTO transaction_log (amount, description) VALUES (?, '${'RKSI → RJTT '.repeat(280)}')`);
  });
  const run = save.start();
  openBoth(run);
  run.getFlightLogDb().exec("INSERT INTO transaction_log (type) VALUES ('MISSION_REWARD')");
  const seal = timed(run.finalizeAllSaves);

  const plain = save.cipher.decryptBuffer(readFileSync(packagePathOf(run.getSaveDbPath('flight_log.db'))));
  if (plain.length < 50e6) throw new Error('TOO_SMALL');
  const copy = path.join(save.userData, 'copy');
  return { seal, encrypt: timed(() => writeFileSync(copy, save.cipher.encryptBuffer(plain), { flush: true })) };
};
