import { expect, test, vi } from 'vitest';
import { retryWhileInUse } from './retryWhileInUse.ts';

const refusal = (code: string) => Object.assign(new Error(code), { code });

test.each([
  ['a virus scanner soon closes the file', 'win32', 'EPERM', 2, 3],
  ['the file stays open', 'win32', 'EBUSY', 99, 7],
  ['the file is missing', 'win32', 'ENOENT', 1, 1],
  ['the program runs on Linux', 'linux', 'EPERM', 1, 1],
] as const)(
  'a file move that fails is repeated only on Windows, and only while another program uses the file (case: %s)',
  (_, platform, code, refused, tries) => {
    const move = vi.fn(() => 'moved');
    for (let count = 0; count < refused; count += 1) {
      move.mockImplementationOnce(() => {
        throw refusal(code);
      });
    }
    if (tries > refused) expect(retryWhileInUse(move, platform)).toBe('moved');
    else expect(() => retryWhileInUse(move, platform)).toThrow(code);
    expect(move).toHaveBeenCalledTimes(tries);
  },
);
