import { afterEach, expect, test, vi } from 'vitest';
import { handleYes } from './foundCompany.ts';
import { forgetTitle, showTitle } from './useTitle.ts';

afterEach(() => vi.unstubAllGlobals());

test('a company keeps its names when an update takes the title away while the server founds it', async () => {
  const saveUser = vi.fn(async () => undefined);
  vi.stubGlobal('sessionStorage', { setItem: () => undefined });
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
  vi.stubGlobal('window', {
    aircraftAPI: { getById: async () => null },
    gameStateAPI: { newGame: () => ({ ok: true }), getAircraft: async () => [], setHub: async () => undefined, saveUser },
    v1API: {
      pendingRequests: async () => [],
      accountNewGame: async () => {
        forgetTitle();
        return { ok: true };
      },
    },
    appAPI: { reload: async () => undefined },
  });
  showTitle({ companyName: ' Blue Harbour ', playerName: 'Mina' });
  expect(await handleYes({ icao: 'KPAO', iso_country: 'US' })).toBeNull();
  const names = { company_name: 'Blue Harbour', player_name: 'Mina' };
  expect(saveUser).toHaveBeenCalledWith({ current_airport_icao: 'KPAO', language: 'en', ...names });
});

test('who chooses a hub without a register of aircraft reads that, and not that the connection is bad', async () => {
  const newGame = vi.fn();
  vi.stubGlobal('window', {
    aircraftAPI: { getById: async () => null },
    gameStateAPI: { newGame },
    v1API: { pendingRequests: async () => [] },
  });
  expect(await handleYes({ icao: 'NZIR', iso_country: 'AQ' })).toBe('ss_hub_no_register');
  expect(newGame).not.toHaveBeenCalled();
});
