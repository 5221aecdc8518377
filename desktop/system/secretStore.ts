/**
 * Encrypts texts with AES-256-GCM under a random key of this user. The key lies in the operating
 * system's credential store or, where none answers, in a file. Each text says which of the two keys it
 * needs, so that a store which fails once leaves what was written with the other key readable.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import type { SecretStore } from '../desktop.ts';
import { moveFile } from './onceFree.ts';

/** Reading gives null where no key was ever written. Both fail when the place can't be reached. */
export interface KeyPlace {
  read(): Uint8Array | null;
  write(key: Uint8Array): void;
}

type PlaceMark = typeof inCredentialStore | typeof inKeyFile;

// The first byte of every encrypted text; behind it the initial vector, the tag and the text itself.
const inCredentialStore = 1;
const inKeyFile = 2;
const keyLength = 32;
const vectorLength = 12;
const tagLength = 16;
const headLength = 1 + vectorLength + tagLength;

export const createSecretStore = (
  userDataFolder: () => string,
  credentialStore: KeyPlace = systemCredentialStore(),
): SecretStore => {
  const places: Readonly<Record<PlaceMark, KeyPlace>> = {
    [inCredentialStore]: credentialStore,
    [inKeyFile]: keyFile(() => path.join(userDataFolder(), 'secret.key')),
  };
  const keys = new Map<PlaceMark, Uint8Array>();
  let writesWith: PlaceMark | undefined;

  const readKey = (mark: PlaceMark): Uint8Array | null => {
    const key = keys.get(mark) ?? places[mark].read();
    if (key) keys.set(mark, key);
    return key;
  };

  const readOrCreateKey = (mark: PlaceMark): Uint8Array => {
    const existing = readKey(mark);
    if (existing) return existing;
    places[mark].write(randomBytes(keyLength));
    // Read again: another program of this user may have written its key at the same moment.
    const created = readKey(mark);
    if (!created) throw new Error('SECRET_KEY_NOT_KEPT');
    return created;
  };

  const choosePlace = (): PlaceMark => {
    try {
      readOrCreateKey(inCredentialStore);
      return inCredentialStore;
    } catch (error) {
      console.warn(`[secrets] The key lies in a file that only this user can read, as no credential store answers: ${error}`);
      return inKeyFile;
    }
  };

  return {
    encrypt: (text) => {
      writesWith ??= choosePlace();
      const vector = randomBytes(vectorLength);
      const cipher = createCipheriv('aes-256-gcm', readOrCreateKey(writesWith), vector);
      const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return Buffer.concat([Buffer.of(writesWith), vector, cipher.getAuthTag(), encrypted]);
    },
    decrypt: (bytes) => {
      const mark = bytes[0];
      if ((mark !== inCredentialStore && mark !== inKeyFile) || bytes.length < headLength) throw new Error('SECRET_DAMAGED');
      const key = keyFor(() => readKey(mark));
      try {
        const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(1, 1 + vectorLength));
        decipher.setAuthTag(bytes.subarray(1 + vectorLength, headLength));
        return Buffer.concat([decipher.update(bytes.subarray(headLength)), decipher.final()]).toString('utf8');
      } catch (cause) {
        throw new Error('SECRET_DAMAGED', { cause });
      }
    },
  };
};

/** The text may be sound: whoever gets this code keeps it for a later try. */
const keyFor = (read: () => Uint8Array | null): Uint8Array => {
  let cause: unknown;
  try {
    const key = read();
    if (key) return key;
  } catch (error) {
    cause = error;
  }
  throw new Error('SECRET_KEY_UNAVAILABLE', { cause });
};

const systemCredentialStore = (): KeyPlace => {
  const entry = () => {
    // Loaded on first use: a machine without this native module still has the key file.
    const { Entry } = createRequire(import.meta.url)('@napi-rs/keyring') as typeof import('@napi-rs/keyring');
    // Without this choice Linux may fall back to a keyring in memory, which forgets the key at the next boot.
    return new Entry('Wingloom', 'secret key', { linux: { store: 'secret-service' } });
  };
  return {
    read: () => {
      const secret = entry().getSecret();
      if (secret && secret.length !== keyLength) throw new Error('SECRET_KEY_DAMAGED');
      return secret && Uint8Array.from(secret);
    },
    write: (key) => entry().setSecret(key),
  };
};

const keyFile = (file: () => string): KeyPlace => ({
  read: () => {
    if (!existsSync(file())) return null;
    const key = statSync(file()).isFile() ? readFileSync(file()) : null;
    if (key?.length === keyLength) return key;
    console.warn(`[secrets] The key file is damaged and set aside: ${file()}.damaged`);
    moveFile(file(), `${file()}.damaged`);
    return null;
  },
  write: (key) => {
    const unfinished = `${file()}.tmp`;
    // A leftover would keep its own access rights.
    rmSync(unfinished, { force: true });
    writeFileSync(unfinished, key, { mode: 0o600, flag: 'wx', flush: true });
    moveFile(unfinished, file());
  },
});
