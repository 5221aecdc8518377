/** Who is signed in, in a file that only this user of this machine can read. */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import type { SecretStore } from '../../../desktop/desktop.ts';
import { moveFile } from '../../../desktop/system/onceFree.ts';
import type { SignedInAccount } from '../../save/ownership.ts';
import type { SaveCipher } from '../../save/saveCipher.ts';
import { fieldsOf } from '../../untypedFields.ts';
import { writeFileAtomicSync } from '../../writeFileAtomic.ts';

export interface AuthData extends SignedInAccount {
  readonly email: string;
  /** By which the game server knows the player. Never logged, never shown to the page. */
  readonly save_token: string;
  /** The page has sent the names of player and company. */
  readonly profileSynced?: boolean;
}

export interface AuthStorage {
  /** Raises an error, and leaves the earlier record, when this one can't be kept. */
  save(record: AuthData): void;
  /** Null when nobody is signed in, or nobody can tell who. */
  load(): AuthData | null;
  remove(): void;
}

export const SIGN_IN_FILE = 'auth.dat';

/** The last byte is the version of the format. */
const MAGIC = Buffer.from('WLAUTH\u0001', 'latin1');

/** `cipher`: of the saves, with which the first versions wrote this file too. */
export const createAuthStorage = (
  filePath: string,
  secrets: SecretStore,
  cipher: Pick<SaveCipher, 'decryptBuffer'>,
): AuthStorage => {
  const stagingPath = `${filePath}.protected`;
  // Asked many times a second, while the file hardly ever changes.
  let last: { readonly bytes: Buffer; readonly record: AuthData | null } | null = null;

  const isProtected = (bytes: Buffer): boolean => bytes.subarray(0, MAGIC.length).equals(MAGIC);
  const decode = (bytes: Buffer): string => {
    if (!isProtected(bytes)) throw new Error('Invalid protected auth format');
    return secrets.decrypt(bytes.subarray(MAGIC.length));
  };
  const warn = (error: unknown): void => console.warn('[auth] auth.dat protection failed', error);

  const save = (record: AuthData): void => {
    const text = JSON.stringify(record);
    try {
      writeFileAtomicSync(stagingPath, Buffer.concat([MAGIC, secrets.encrypt(text)]));
      if (decode(readFileSync(stagingPath)) !== text) throw new Error('Protected auth verification failed');
      moveFile(stagingPath, filePath);
    } catch (error) {
      removeQuietly(stagingPath);
      throw error;
    }
  };

  const read = (bytes: Buffer): AuthData | null => {
    try {
      if (isProtected(bytes)) return readRecord(decode(bytes));
      const record = readRecord(cipher.decryptBuffer(bytes).toString('utf8'));
      try {
        save(record);
      } catch (error) {
        warn(error);
      }
      return record;
    } catch (error) {
      // The file stays: the key to it may be back at the next start.
      warn(error);
      return null;
    }
  };

  return {
    save,
    load: () => {
      try {
        if (!existsSync(filePath)) return null;
        const bytes = readFileSync(filePath);
        if (!last?.bytes.equals(bytes)) last = { bytes, record: read(bytes) };
        return last.record;
      } catch (error) {
        warn(error);
        return null;
      }
    },
    remove: () => {
      rmSync(filePath, { force: true });
      rmSync(stagingPath, { force: true });
    },
  };
};

const readRecord = (text: string): AuthData => {
  const { google_sub, email, save_token, account_id, profileSynced } = fieldsOf(JSON.parse(text));
  if (typeof google_sub !== 'string' || typeof save_token !== 'string') throw new Error('NO_SIGN_IN_RECORD');
  return {
    google_sub,
    email: typeof email === 'string' ? email : '',
    save_token,
    ...(typeof account_id === 'number' && { account_id }),
    ...(profileSynced === true && { profileSynced }),
  };
};

const removeQuietly = (filePath: string): void => {
  try {
    rmSync(filePath, { force: true });
  } catch {
    // The caller must hear of the first failure, not of this one.
  }
};
