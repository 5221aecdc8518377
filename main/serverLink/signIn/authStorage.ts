/** Stores who is signed in, in a file that only this user of this computer can read. */
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { SecretStore } from '../../../desktop/desktop.ts';
import { moveFile, retryWhileInUse } from '../../../desktop/system/retryWhileInUse.ts';
import { fieldsOf } from '../../readUntypedValues.ts';
import type { SignedInAccount } from '../../save/accountSaveOwnership.ts';
import type { SaveCipher } from '../../save/saveCipher.ts';
import { writeFileAtomicSync } from '../../writeFileAtomic.ts';

export interface AuthData extends SignedInAccount {
  readonly email: string;
  /** The token by which the game server recognises the player. It must never be logged, or reach the page. */
  readonly save_token: string;
  /** True once the page has sent the names of player and company to the server. */
  readonly profileSynced?: boolean;
}

export interface AuthStorage {
  /** Throws when the record can't be stored. The earlier record then stays. */
  save(record: AuthData): void;
  /** Returns null when nobody is signed in, or the file can't be read. */
  load(): AuthData | null;
  remove(): void;
}

export const SIGN_IN_FILE = 'auth.dat';

/** The first bytes of the file. The last of them is the version of the format. */
const MAGIC = Buffer.from('WLAUTH\u0001', 'latin1');

/** `cipher` encrypts the saves. The first versions used it for this file, too, and such a file must still be readable. */
export const createAuthStorage = (
  filePath: string,
  secrets: SecretStore,
  cipher: Pick<SaveCipher, 'decryptBuffer'>,
): AuthStorage => {
  const stagingPath = `${filePath}.protected`;
  /** Exists after a sign-out that couldn't delete the sign-in file. The next start then ignores that file, and deletes it. */
  const signedOutPath = `${filePath}.signed-out`;
  // Who is signed in, or undefined until the file has been read. If each call of `load` read the file, a virus scanner that blocks
  // it for a moment would seem to sign the player out, and the server's answers would be dropped.
  let known: AuthData | null | undefined;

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
      if (decode(retryWhileInUse(() => readFileSync(stagingPath))) !== text)
        throw new Error('Protected auth verification failed');
      moveFile(stagingPath, filePath);
      rmSync(signedOutPath, { force: true });
    } catch (error) {
      removeQuietly(stagingPath);
      throw error;
    }
    known = record;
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
      // The file isn't deleted, because its key may be available again when the program starts the next time.
      warn(error);
      return null;
    }
  };

  const remove = (): void => {
    known = null;
    try {
      for (const file of [filePath, stagingPath, signedOutPath]) retryWhileInUse(() => rmSync(file, { force: true }));
    } catch (error) {
      writeFileSync(signedOutPath, '');
      throw error;
    }
  };

  return {
    save,
    load: () => {
      if (known !== undefined) return known;
      try {
        if (existsSync(signedOutPath)) remove();
        else if (existsSync(filePath)) known = read(readFileSync(filePath));
      } catch (error) {
        warn(error);
      }
      return known ?? null;
    },
    remove,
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
    // This is only the clean-up after another failure. The caller must get that first failure, not this one.
  }
};
