import { randomBytes } from 'node:crypto';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { cipherSettings, createSaveCipher } from './saveCipher.ts';

const cipher = createSaveCipher(cipherSettings);
const folder = mkdtempSync(path.join(tmpdir(), 'cipher-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('a package that an earlier version of the program has encrypted can still be read', () => {
  expect(cipher.decryptBuffer(Buffer.from('pGFAn0HSqB5kfe+irTGgHhWWyG93ZNCIQv2OC1IghIC3+FVFeSZ0bA==', 'base64')).toString()).toBe(
    'A career',
  );
});

test.each([0, 1, 100_000])(
  'data of %i bytes is unchanged after encryption and decryption, and each encryption gives a different package',
  (length) => {
    const plain = Buffer.alloc(length, 'save');
    const [first, second] = [cipher.encryptBuffer(plain), cipher.encryptBuffer(plain)];
    for (const data of [first, second]) {
      expect(data.length).toBe(length + 32);
      expect(cipher.decryptBuffer(data).equals(plain)).toBe(true);
    }
    expect(first.equals(second)).toBe(false);
  },
);

test('a large file is unchanged after encryption and decryption', () => {
  const file = path.join(folder, 'large');
  const plain = randomBytes(2_500_000);
  writeFileSync(file, plain);
  cipher.encryptFile(file, `${file}.wldb`);
  cipher.decryptFile(`${file}.wldb`, file);
  expect(readFileSync(file).equals(plain)).toBe(true);
});

test.each([
  ['a changed first byte', (data: Buffer) => Buffer.concat([Buffer.of((data[0] ?? 0) ^ 1), data.subarray(1)])],
  ['a changed tag', (data: Buffer) => Buffer.concat([data.subarray(0, 20), Buffer.of((data[20] ?? 0) ^ 1), data.subarray(21)])],
  ['a changed last byte', (data: Buffer) => Buffer.concat([data.subarray(0, -1), Buffer.of((data.at(-1) ?? 0) ^ 1)])],
  ['its end missing', (data: Buffer) => data.subarray(0, -1)],
  ['31 bytes left', (data: Buffer) => data.subarray(0, 31)],
])("a damaged package is refused, and doesn't overwrite an existing save (a package with %s)", (_name, damage) => {
  const packagePath = path.join(folder, 'save.wldb');
  writeFileSync(packagePath, damage(cipher.encryptBuffer(Buffer.from('the whole save'))));

  const missing = path.join(folder, 'missing.db');
  expect(() => cipher.decryptFile(packagePath, missing)).toThrow(/Invalid encrypted buffer: too short \(31 bytes\)|authenticate/);
  expect(existsSync(missing)).toBe(false);

  const present = path.join(folder, 'present.db');
  writeFileSync(present, 'older');
  expect(() => cipher.decryptFile(packagePath, present)).toThrow();
  expect(readFileSync(present, 'utf8')).toBe('older');
});
