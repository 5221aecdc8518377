import { expect, test, vi } from 'vitest';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { loadPage, partly } from '../../state/testPage.ts';

/** The player looks at Tokyo from Seoul, and has been asked whether he wants to go there. */
const openMap = async (travel: () => unknown, answers: Parameters<typeof loadPage>[1] = {}) => {
  vi.useFakeTimers();
  const page = await loadPage(null, {
    travel,
    ...answers,
    getMovementProjection: () =>
      partly({ epoch: 'x', sequence: 1, aircraft: [], employees: [], aiMissions: [], currentAirportIcao: 'RJTT' }),
  });
  const { useTravel, handleMove } = await import('./travel.ts');
  const { showAirport, useMapPopups } = await import('../mapPopups.ts');
  const { useAuthorityStore } = await import('../../state/statusStores.ts');
  useAuthorityStore.setState({ status: partly({ phase: 'READY' }) });
  page.usePlayerStore.setState({ currentAirportIcao: 'RKSI', balance: 1000 });
  showAirport('RJTT', partly({ x: 1, y: 1 }));
  useMapPopups.setState({ isConfirming: true });
  page.takeCalls();
  const asked = () => page.takeCalls().filter(([member]) => member === 'travel');
  return { ...page, useTravel, useMapPopups, handleMove, asked };
};

const moved = { ok: true, data: { economy: { balance: 700, version: 2 }, travel: { to_icao: 'RJTT' } } };

test('the player is where the server has moved him, once and for its price', async () => {
  const { usePlayerStore, useTravel, useMapPopups, handleMove, asked } = await openMap(async () => moved);
  await Promise.all([handleMove(7), handleMove(7)]);
  expect(asked()).toEqual([['travel', 'RKSI', 'RJTT', 7]]);
  expect(usePlayerStore.getState()).toMatchObject({ balance: 700, currentAirportIcao: 'RJTT' });
  expect(useMapPopups.getState()).toMatchObject({ airport: null, isConfirming: false });
  expect(useTravel.getState()).toMatchObject({ isPending: false, news: { movedTo: 'RJTT' } });
  vi.advanceTimersByTime(3000);
  expect(useTravel.getState().news).toBeNull();
});

test.each([
  ['refused', async () => ({ ok: false, code: 'AIRCRAFT_NOT_MIGRATED' })],
  ['lost', () => Promise.reject(new Error('gone'))],
])('a move that was %s is told, and can be tried again', async (_how, travel) => {
  const { usePlayerStore, useTravel, useMapPopups, handleMove, asked } = await openMap(travel);
  await handleMove(null);
  expect(useTravel.getState()).toEqual({ isPending: false, error: expect.any(String), news: null });
  expect(usePlayerStore.getState()).toMatchObject({ balance: 1000, currentAirportIcao: 'RKSI' });
  expect(useMapPopups.getState().isConfirming).toBe(true);
  await handleMove(null);
  expect(asked()).toHaveLength(2);
});

test.each([
  ['stands there', { currentAirportIcao: 'ZKPY' }, 'ZKPY', null],
  ['has his hub there', { hubIcaos: ['ZKPY'] }, 'ZKPY', null],
  ['has an aircraft there', { aircraft: [partly<OwnedAircraft>({ parked_icao: 'ZKPY' })] }, 'ZKPY', null],
  ['has nothing to do with it', {}, undefined, 'blocked'],
])('who %s reads of an airport to which nobody travels', async (_who, player, shown, news) => {
  vi.doMock('../gameMap.ts', () => ({ placeInView: () => [0, 0] }));
  vi.doMock('../../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));
  const { usePlayerStore, useTravel, useMapPopups } = await openMap(async () => moved, {
    getByIcao: async (icao) => ({ icao, iso_country: 'KP' }),
  });
  const { useAirports } = await import('../../state/referenceData.ts');
  const { openAirport } = await import('./openAirport.ts');
  const { closeAirport } = await import('../mapPopups.ts');
  closeAirport();
  usePlayerStore.setState(player);
  await openAirport(
    partly({ getContainer: () => partly({ isConnected: true }), latLngToContainerPoint: () => partly({}) }),
    'ZKPY',
  );
  expect(useAirports.getState()).toHaveProperty('ZKPY');
  expect([useMapPopups.getState().airport?.icao, useTravel.getState().news]).toEqual([shown, news]);
});

test('nobody leaves his own mission behind', async () => {
  const { useMissionStore, handleMove, asked } = await openMap(async () => moved);
  useMissionStore.setState({ activeMission: partly({ id: 'm' }), phase: 'IDLE' });
  await handleMove(null);
  expect(asked()).toEqual([]);
});
