import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSecretStore, type SecretKeyStorage } from './secretStore.ts';

let folder: string;
const warn = vi.spyOn(console, 'warn');

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'secrets-'));
  warn.mockReset().mockReturnValue();
});

afterEach(() => rmSync(folder, { recursive: true }));

const credentialStore = () => {
  let kept: Uint8Array | null = null;
  const place = { answers: true, reads: 0 };
  const keyStorage: SecretKeyStorage = {
    read: () => {
      place.reads += 1;
      if (!place.answers) throw new Error('locked');
      return kept;
    },
    write: (key) => {
      kept = key;
    },
  };
  return { place, start: () => createSecretStore(() => folder, keyStorage) };
};

test('all encrypted texts can be read after a restart, even if the credential store failed when some of them were encrypted', () => {
  const { place, start } = credentialStore();
  const first = start();
  expect(place.reads).toBe(0);
  const underStoreKey = first.encrypt('비밀 1');
  expect(warn).not.toHaveBeenCalled();

  place.answers = false;
  const second = start();
  const underFileKey = second.encrypt('비밀 2');
  second.encrypt('again');
  expect(warn).toHaveBeenCalledTimes(1);
  expect(() => second.decrypt(underStoreKey)).toThrow('SECRET_KEY_UNAVAILABLE');

  place.answers = true;
  const third = start();
  expect([underStoreKey, underFileKey].map(third.decrypt)).toEqual(['비밀 1', '비밀 2']);
});

test("other users can't read the key file, and a damaged key file is renamed and replaced", () => {
  const { place, start } = credentialStore();
  place.answers = false;
  start().encrypt('text');
  const keyFile = path.join(folder, 'secret.key');
  if (process.platform !== 'win32') expect(statSync(keyFile).mode & 0o077).toBe(0);

  writeFileSync(keyFile, 'short');
  const store = start();
  expect(store.decrypt(store.encrypt('text'))).toBe('text');
  expect(readFileSync(`${keyFile}.damaged`, 'utf8')).toBe('short');
});

test('an encrypted text is refused if any of its bytes is damaged', () => {
  const store = credentialStore().start();
  const sound = store.encrypt('a secret text');
  expect(Buffer.from(sound).includes('secret')).toBe(false);
  for (let position = 0; position < sound.length; position += 1) {
    const damaged = Uint8Array.from(sound, (byte, index) => (index === position ? byte ^ 4 : byte));
    expect(() => store.decrypt(damaged)).toThrow('SECRET_DAMAGED');
  }
  expect(() => store.decrypt(sound.subarray(0, 20))).toThrow('SECRET_DAMAGED');
  expect(() => store.decrypt(new Uint8Array())).toThrow('SECRET_DAMAGED');
});
