import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

test("an older save's ferry flights and flights back to the hub are imported only once", async () => {
  const aircraft = (id: number, columns: Partial<OwnedAircraftRow>) =>
    castPartialObject<OwnedAircraftRow>({ id, parked_icao: 'RKPC', hub_move_reserved: 0, transit_to_icao: null, ...columns });
  const page = await loadPage(
    {
      aircraft: [
        aircraft(1, { ai_status: 'ON_MISSION_AI' }),
        aircraft(2, { ai_status: 'TRANSIT', status: 'FERRY' }),
        aircraft(3, { ai_status: 'TRANSIT', status: 'FERRY', server_instance_id: 'a' }),
      ],
    },
    { writeProgressSync: () => ({ ok: true }) },
  );
  const { gameProgressStorage, hydrateGameProgressStorage } = await import('../../state/gameProgressStorage.ts');
  const ferry = { startMs: Date.UTC(2026, 0, 1), durationMs: 60_000, destIcao: 'RKSI' };
  const noted = { wl_hub_reserve: '[1,2,9]', wl_ferry_pending: JSON.stringify({ 2: ferry, 3: ferry }) };
  hydrateGameProgressStorage(noted, 'epoch');

  const { importOldSaveFerryFlights } = await import('./importOldSaveFerryFlights.ts');
  importOldSaveFerryFlights();
  const fleet = () => page.usePlayerStore.getState().aircraft;
  const moved = { transit_from_icao: 'RKPC', transit_to_icao: 'RKSI', transit_eta: '2026-01-01T00:01:00.000Z' };
  expect(fleet()).toMatchObject([{ hub_move_reserved: 1 }, { hub_move_reserved: 0, ...moved }, { transit_to_icao: null }]);
  expect(Object.keys(noted).map(gameProgressStorage.getItem)).toEqual([null, null]);
  const before = fleet();
  importOldSaveFerryFlights();
  expect(fleet()).toBe(before);
});
