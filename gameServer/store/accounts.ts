/** Who plays here. An account outlives its games. */
import type { Database } from 'better-sqlite3';

export interface Account {
  /** The same for ever: the client's save belongs to it. */
  readonly userId: number;
  readonly googleSub: string;
  readonly email: string;
  nickname: string | null;
  companyName: string | null;
  /** Four characters, made with the first name of a company. */
  companyTag: string | null;
  resetCount: number;
  /** What the reset count was at the last backup: one of an earlier game is gone with it. */
  resetsAtBackup: number;
  /** Of the ranking, by category. */
  globalRecords: Record<string, number>;
  /** When, by campaign. */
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

export const createAccounts = (db: Database) => {
  type Row = { user_id: number; google_sub: string; record: string };
  const bySub = db.prepare<[string], Row>('SELECT * FROM accounts WHERE google_sub = ?');
  const everybody = db.prepare<[], Row>('SELECT * FROM accounts ORDER BY user_id');
  const insert = db.prepare('INSERT INTO accounts (google_sub, record) VALUES (?, ?)');
  const update = db.prepare('UPDATE accounts SET record = ? WHERE user_id = ?');
  const toAccount = ({ user_id, google_sub, record }: Row): Account => {
    const stored: Partial<Stored> = JSON.parse(record);
    return { userId: user_id, googleSub: google_sub, ...newRecord(google_sub), ...stored };
  };
  const find = (googleSub: string): Account | null => {
    const row = bySub.get(googleSub);
    return row ? toAccount(row) : null;
  };
  return {
    find,
    all: (): Account[] => everybody.all().map(toAccount),
    /** The one of this name, new if need be. */
    open: (googleSub: string): Account => {
      const known = find(googleSub);
      if (known) return known;
      const record = newRecord(googleSub);
      const { lastInsertRowid } = insert.run(googleSub, JSON.stringify(record));
      return { userId: Number(lastInsertRowid), googleSub, ...record };
    },
    save: ({ userId, googleSub: _, ...record }: Account): void => void update.run(JSON.stringify(record), userId),
  };
};

export type Accounts = ReturnType<typeof createAccounts>;
