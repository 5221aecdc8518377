import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSimulatedDesktop } from '../../../desktop/simulated/simulatedDesktop.ts';
import { cipherSettings, createSaveCipher } from '../../save/saveCipher.ts';
import { type AuthData, createAuthStorage } from './authStorage.ts';

const warn = vi.spyOn(console, 'warn').mockReturnValue(undefined);
const cipher = createSaveCipher(cipherSettings);
const record: AuthData = { google_sub: 'g7', email: 'g7@example.com', save_token: 'secret', account_id: 7 };

const createMachine = () => {
  warn.mockClear();
  const { machine, secrets } = createSimulatedDesktop();
  onTestFinished(machine.remove);
  const { userData } = machine.folders;
  const filePath = path.join(userData, 'auth.dat');
  return { secrets, userData, filePath, start: (given = secrets) => createAuthStorage(filePath, given, cipher) };
};

test('a sign-in is kept across restarts, and encrypted on the disk', () => {
  const { filePath, userData, start } = createMachine();
  expect(start().load()).toBeNull();
  start().save(record);
  expect(start().load()).toEqual(record);
  expect(readFileSync(filePath).subarray(0, 7).toString('latin1')).toBe('WLAUTH\u0001');
  expect(readFileSync(filePath, 'latin1')).not.toMatch(/secret|example/);
  start().remove();
  expect(readdirSync(userData)).toEqual([]);
});

test('while another program blocks the sign-in file, the player stays signed in, and can sign out for good', () => {
  const { filePath, userData, start } = createMachine();
  const aside = `${filePath}.aside`;
  const block = () => {
    renameSync(filePath, aside);
    mkdirSync(filePath);
  };
  const free = () => {
    rmdirSync(filePath);
    renameSync(aside, filePath);
  };
  start().save(record);
  block();
  const running = start();
  expect(running.load()).toBeNull();
  free();
  expect(running.load()).toEqual(record);
  block();
  expect(running.load()).toEqual(record);

  expect(running.remove).toThrow();
  expect(running.load()).toBeNull();
  free();
  expect(start().load()).toBeNull();
  expect(readdirSync(userData)).toEqual([]);

  start().save(record);
  block();
  expect(running.remove).toThrow();
  free();
  running.save({ ...record, email: 'new' });
  expect(start().load()).toEqual({ ...record, email: 'new' });
});

test('a sign-in file from an early version is read, and then encrypted with the key of this computer', () => {
  const { filePath, secrets, start } = createMachine();
  writeFileSync(filePath, cipher.encryptBuffer(Buffer.from(JSON.stringify(record))));
  const encrypt = () => {
    throw new Error('LOCKED');
  };
  expect(start({ ...secrets, encrypt }).load()).toEqual(record);
  expect(readFileSync(filePath, 'latin1')).not.toMatch(/^WLAUTH/);
  expect(start().load()).toEqual(record);
  expect(readFileSync(filePath, 'latin1')).toMatch(/^WLAUTH/);
});

test("while this computer's encryption key is unavailable, nobody is signed in, but the sign-in file is kept", () => {
  const { filePath, secrets, start } = createMachine();
  start().save(record);
  const decrypt = vi.fn(() => {
    throw new Error('SECRET_KEY_UNAVAILABLE');
  });
  const locked = start({ ...secrets, decrypt });
  expect([locked.load(), locked.load()]).toEqual([null, null]);
  // Each attempt may ask the player for a password, so there must be only one.
  expect(decrypt).toHaveBeenCalledOnce();
  expect(warn).toHaveBeenCalledExactlyOnceWith('[auth] auth.dat protection failed', new Error('SECRET_KEY_UNAVAILABLE'));
  expect(start().load()).toEqual(record);
  expect(existsSync(filePath)).toBe(true);
});

test('a new sign-in replaces the earlier one only if it can be read back after it was written', () => {
  const { userData, secrets, start } = createMachine();
  start().save(record);
  const forgetful = start({ ...secrets, decrypt: () => '{}' });
  expect(() => forgetful.save({ ...record, email: 'other' })).toThrow('Protected auth verification failed');
  expect(start().load()).toEqual(record);
  expect(readdirSync(userData)).toEqual(['auth.dat']);
});
