/** The players' accounts. An account stays when its company is given up. */
import { crc32 } from 'node:zlib';
import type { Database } from 'better-sqlite3';
import { withChecksum } from './databaseRowChecksums.ts';

export interface Account {
  /** Never changes: the client's save belongs to this id. */
  readonly userId: number;
  readonly googleSub: string;
  readonly email: string;
  nickname: string | null;
  companyName: string | null;
  /** Four characters, created when the company is named for the first time. */
  companyTag: string | null;
  resetCount: number;
  /**
   * The value of `resetCount` at the last backup of the save. Once `resetCount` is higher, that backup belongs to a company that
   * was given up, and no longer counts.
   */
  resetsAtBackup: number;
  /** The player's values in the leaderboard, by category. */
  globalRecords: Record<string, number>;
  /** When each reward mail was claimed, by campaign id. */
  claimedMails: Record<string, string>;
}

type Stored = Omit<Account, 'userId' | 'googleSub'>;

export const emailOf = (googleSub: string): string => `${googleSub}@players.invalid`;

const newRecord = (googleSub: string): Stored => ({
  email: emailOf(googleSub),
  nickname: null,
  companyName: null,
  companyTag: null,
  resetCount: 0,
  resetsAtBackup: 0,
  globalRecords: {},
  claimedMails: {},
});

/**
 * The id of a new account. It is made from `googleSub`. So a server that has lost its accounts gives each player the same id
 * again, to which the client's save belongs. Simulated players have higher ids.
 */
const usualId = (googleSub: string): number => 1 + (crc32(googleSub) % 900_000);

export const createAccountStore = (db: Database) => {
  type Row = { user_id: number; google_sub: string; record: string };
  const bySub = db.prepare<[string], Row>('SELECT * FROM accounts WHERE google_sub = ?');
  const everybody = db.prepare<[], Row>('SELECT * FROM accounts ORDER BY user_id');
  const isTaken = db.prepare<[number], 1>('SELECT 1 FROM accounts WHERE user_id = ?').pluck();
  const write = db.prepare(
    `INSERT INTO accounts VALUES (?, ?, ?, ?)
     ON CONFLICT (user_id) DO UPDATE SET record = excluded.record, checksum = excluded.checksum`,
  );
  const toAccount = ({ user_id, google_sub, record }: Row): Account => {
    const stored: Partial<Stored> = JSON.parse(record);
    return { userId: user_id, googleSub: google_sub, ...newRecord(google_sub), ...stored };
  };
  const find = (googleSub: string): Account | null => {
    const row = bySub.get(googleSub);
    return row ? toAccount(row) : null;
  };
  const save = ({ userId, googleSub, ...record }: Account): void =>
    void write.run(...withChecksum(userId, googleSub, JSON.stringify(record)));
  return {
    find,
    all: (): Account[] => everybody.all().map(toAccount),
    /**
     * Returns the player's account, and creates it if there is none. A new account gets `earlierId`, the id in the player's
     * token, unless that is 0 or taken.
     */
    open: (googleSub: string, earlierId = 0): Account => {
      const known = find(googleSub);
      if (known) return known;
      let userId = earlierId || usualId(googleSub);
      while (isTaken.get(userId)) userId += 1;
      const account = { userId, googleSub, ...newRecord(googleSub) };
      save(account);
      return account;
    },
    save,
  };
};

export type AccountStore = ReturnType<typeof createAccountStore>;
