import { afterEach, expect, test, vi } from 'vitest';
import { handleYes } from './createCompanyAtChosenHub.ts';
import { resetTitleScreen, setTitleScreenState } from './useTitleScreenStore.ts';

afterEach(() => vi.unstubAllGlobals());

test('the names of the player and the company are saved even if an update screen replaces the title screen during the founding', async () => {
  const saveUser = vi.fn(async () => undefined);
  vi.stubGlobal('sessionStorage', { setItem: () => undefined });
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
  vi.stubGlobal('window', {
    aircraftAPI: { getById: async () => null },
    gameStateAPI: { newGame: () => ({ ok: true }), getAircraft: async () => [], setHub: async () => undefined, saveUser },
    v1API: {
      pendingRequests: async () => [],
      accountNewGame: async () => {
        resetTitleScreen();
        return { ok: true };
      },
    },
    appAPI: { reload: async () => undefined },
  });
  setTitleScreenState({ companyName: ' Blue Harbour ', playerName: 'Mina' });
  expect(await handleYes({ icao: 'KPAO', iso_country: 'US' })).toBeNull();
  const names = { company_name: 'Blue Harbour', player_name: 'Mina' };
  expect(saveUser).toHaveBeenCalledWith({ current_airport_icao: 'KPAO', language: 'en', ...names });
});

test('a hub in a country without an aircraft register is refused with a message about the register', async () => {
  const newGame = vi.fn();
  vi.stubGlobal('window', {
    aircraftAPI: { getById: async () => null },
    gameStateAPI: { newGame },
    v1API: { pendingRequests: async () => [] },
  });
  expect(await handleYes({ icao: 'NZIR', iso_country: 'AQ' })).toBe('ss_hub_no_register');
  expect(newGame).not.toHaveBeenCalled();
});

test.each([
  ['the new company', 0, { newGame: () => ({ ok: false, error: 'database or disk is full' }) }],
  ["the first aircraft's registration", 0, { upsertAircraft: () => Promise.reject(new Error('database or disk is full')) }],
  ['the request to the server', 1, {}],
])("if the disk is too full for %s, the company isn't founded, and the player reads why", async (_, requests, gameStateAPI) => {
  const accountNewGame = vi.fn(async () => {
    throw new Error('ENOSPC: no space left on device, write');
  });
  vi.stubGlobal('window', {
    aircraftAPI: { getById: async () => null },
    gameStateAPI: {
      newGame: () => ({ ok: true }),
      getAircraft: async () => [{ id: 1 }],
      upsertAircraft: async () => undefined,
      ...gameStateAPI,
    },
    v1API: { pendingRequests: async () => [], accountNewGame },
  });
  expect(await handleYes({ icao: 'KPAO', iso_country: 'US' })).toBe('ans_disk_full');
  expect(accountNewGame).toHaveBeenCalledTimes(requests);
});
