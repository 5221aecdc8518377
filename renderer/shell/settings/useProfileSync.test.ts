import { expect, test, vi } from 'vitest';
import { lacksProfile } from './useProfileSync.ts';

const signedIn = { loggedIn: true, profileSynced: false };

test.each([
  ['a company that the server does not know', signedIn, { isEmpty: false }, true],
  ['no company yet, whatever the stores call it', signedIn, { isEmpty: true }, false],
  ['a company that the server knows', { ...signedIn, profileSynced: true }, { isEmpty: false }, false],
  ['nobody signed in', { loggedIn: false }, { isEmpty: false }, false],
])('the settings publish names and career: %s', async (_, status, save, expected) => {
  vi.stubGlobal('window', { authAPI: { getStatus: async () => status }, saveAPI: { getSummary: async () => save } });
  expect(await lacksProfile()).toBe(expected);
});
