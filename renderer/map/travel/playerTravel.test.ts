import { expect, test, vi } from 'vitest';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

/** Opens the map for a player in Seoul who is asked to confirm a journey to Tokyo. */
const openMap = async (travel: () => unknown, answers: Parameters<typeof loadPage>[1] = {}) => {
  vi.useFakeTimers();
  const page = await loadPage(null, {
    travel,
    ...answers,
    getMovementProjection: () =>
      castPartialObject({ epoch: 'x', sequence: 1, aircraft: [], employees: [], aiMissions: [], currentAirportIcao: 'RJTT' }),
  });
  const { useTravel, handleMove } = await import('./playerTravel.ts');
  const { showAirport, useMapPopups } = await import('../mapPopups.ts');
  const { useAuthorityStore } = await import('../../state/serverAndSimulatorStatus.ts');
  useAuthorityStore.setState({ status: castPartialObject({ phase: 'READY' }) });
  page.usePlayerStore.setState({ currentAirportIcao: 'RKSI', balance: 1000 });
  showAirport('RJTT', castPartialObject({ x: 1, y: 1 }));
  useMapPopups.setState({ isConfirming: true });
  page.takeCalls();
  const asked = () => page.takeCalls().filter(([member]) => member === 'travel');
  return { ...page, useTravel, useMapPopups, handleMove, asked };
};

const moved = { ok: true, data: { economy: { balance: 700, version: 2 }, travel: { to_icao: 'RJTT' } } };

test('a player who confirms a journey twice travels and pays only once', async () => {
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
])('if the request for a journey is %s, the player reads an error, and can try again', async (_how, travel) => {
  const { usePlayerStore, useTravel, useMapPopups, handleMove, asked } = await openMap(travel);
  await handleMove(null);
  expect(useTravel.getState()).toEqual({ isPending: false, error: expect.any(String), news: null });
  expect(usePlayerStore.getState()).toMatchObject({ balance: 1000, currentAirportIcao: 'RKSI' });
  expect(useMapPopups.getState().isConfirming).toBe(true);
  await handleMove(null);
  expect(asked()).toHaveLength(2);
});

test.each([
  ['the player', { currentAirportIcao: 'ZKPY' }, 'ZKPY', null],
  ['the hub', { hubIcaos: ['ZKPY'] }, 'ZKPY', null],
  ['an aircraft', { aircraft: [castPartialObject<OwnedAircraft>({ parked_icao: 'ZKPY' })] }, 'ZKPY', null],
  ['nothing', {}, undefined, 'blocked'],
])(
  'in a country closed to travel, an airport’s popup opens only if the company is present at the airport (present: %s)',
  async (_who, player, shown, news) => {
    vi.doMock('../gameMap.ts', () => ({ pointOnMap: () => [0, 0] }));
    vi.doMock('../../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));
    const { usePlayerStore, useTravel, useMapPopups } = await openMap(async () => moved, {
      getByIcao: async (icao) => ({ icao, iso_country: 'KP' }),
    });
    const { useAirports } = await import('../../state/referenceData.ts');
    const { openAirportPopup } = await import('./openAirportPopup.ts');
    const { closeAirportPopup } = await import('../mapPopups.ts');
    closeAirportPopup();
    usePlayerStore.setState(player);
    await openAirportPopup(castPartialObject({ getContainer: () => castPartialObject({ isConnected: true }) }), 'ZKPY');
    expect(useAirports.getState()).toHaveProperty('ZKPY');
    expect([useMapPopups.getState().airport?.icao, useTravel.getState().news]).toEqual([shown, news]);
  },
);

test('a player who has accepted an ordinary mission can’t travel to another airport', async () => {
  const { useMissionStore, handleMove, asked } = await openMap(async () => moved);
  useMissionStore.setState({ activeMission: castPartialObject({ id: 'm' }), phase: 'IDLE' });
  await handleMove(null);
  expect(asked()).toEqual([]);
});
