import { expect, test, vi } from 'vitest';
import { onceFree } from './onceFree.ts';

const refusal = (code: string) => Object.assign(new Error(code), { code });

test.each([
  ['a scanned file is moved as soon as it is free', 'win32', 'EPERM', 2, 3],
  ['a file that stays open is given up after a second', 'win32', 'EBUSY', 99, 7],
  ['a missing file is no matter of time', 'win32', 'ENOENT', 1, 1],
  ['elsewhere a refusal is final', 'linux', 'EPERM', 1, 1],
] as const)('%s', (_, platform, code, refused, tries) => {
  const move = vi.fn(() => 'moved');
  for (let count = 0; count < refused; count += 1) {
    move.mockImplementationOnce(() => {
      throw refusal(code);
    });
  }
  if (tries > refused) expect(onceFree(move, platform)).toBe('moved');
  else expect(() => onceFree(move, platform)).toThrow(code);
  expect(move).toHaveBeenCalledTimes(tries);
});
