import { expect, test, vi } from 'vitest';
import { isProfileUnsent } from './usePlayerProfileUpload.ts';

const signedIn = { loggedIn: true, profileSynced: false };

const newGame = { endpoint: '/v1/account/new-game' };

test.each([
  ["the server doesn't know the company", signedIn, { isEmpty: false }, [], true],
  ['there is no company yet', signedIn, { isEmpty: true }, [], false],
  ['the company is still being founded', signedIn, { isEmpty: false }, [newGame], false],
  ['the server knows the company', { ...signedIn, profileSynced: true }, { isEmpty: false }, [], false],
  ['nobody is signed in', { loggedIn: false }, { isEmpty: false }, [], false],
])(
  'opening the settings sends the names of the player and the company only if the server lacks them (%s)',
  async (_, status, save, openRequests, expected) => {
    vi.stubGlobal('window', {
      authAPI: { getStatus: async () => status },
      saveAPI: { getSummary: async () => save },
      v1API: { pendingRequests: async () => openRequests },
    });
    expect(await isProfileUnsent()).toBe(expected);
  },
);
