/**
 * Encrypts texts with AES-256-GCM under a random key of this user. The key is in the operating system's credential store or, when
 * that fails, in a file. Each encrypted text names the key that it needs, so that texts of both kinds stay readable.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import type { SecretStore } from '../desktop.ts';
import { moveFile, retryWhileInUse } from './retryWhileInUse.ts';

/**
 * Keeps the key, in the credential store or in a file. `read` returns null when there is no key yet. Both functions throw when
 * the store or the file can't be used.
 */
export interface SecretKeyStorage {
  read(): Uint8Array | null;
  write(key: Uint8Array): void;
}

type PlaceMark = typeof inCredentialStore | typeof inKeyFile;

// The first byte of an encrypted text says where its key is stored. Then come the initialisation vector, the tag and the text.
const inCredentialStore = 1;
const inKeyFile = 2;
const keyLength = 32;
const vectorLength = 12;
const tagLength = 16;
const headLength = 1 + vectorLength + tagLength;

export const createSecretStore = (
  userDataFolder: () => string,
  credentialStore: SecretKeyStorage = systemCredentialStore(),
): SecretStore => {
  const places: Readonly<Record<PlaceMark, SecretKeyStorage>> = {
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
    // The key is read again, because another program of this user might have stored its own key at the same moment.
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

/**
 * Throws "SECRET_KEY_UNAVAILABLE" when the key can't be read. In that case, the encrypted text must be kept, since the key might
 * be readable again later.
 */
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

const systemCredentialStore = (): SecretKeyStorage => {
  const entry = () => {
    // Loaded only on first use, so that a computer without this native module can still use the key file.
    const { Entry } = createRequire(import.meta.url)('@napi-rs/keyring') as typeof import('@napi-rs/keyring');
    // Without this choice, Linux might keep the key in a keyring in memory, which is lost at the next boot.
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

const keyFile = (file: () => string): SecretKeyStorage => ({
  read: () => {
    if (!existsSync(file())) return null;
    const key = statSync(file()).isFile() ? retryWhileInUse(() => readFileSync(file())) : null;
    if (key?.length === keyLength) return key;
    console.warn(`[secrets] The key file is damaged and set aside: ${file()}.damaged`);
    moveFile(file(), `${file()}.damaged`);
    return null;
  },
  write: (key) => {
    const unfinished = `${file()}.tmp`;
    // A file that is left from an earlier try would keep its own access rights.
    rmSync(unfinished, { force: true });
    writeFileSync(unfinished, key, { mode: 0o600, flag: 'wx', flush: true });
    moveFile(unfinished, file());
  },
});
