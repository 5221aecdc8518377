import { expect, test } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { createTravelHandler } from './travel.ts';

const gameServer = await startTestGameServer();

test('the player can travel without an aircraft, but not with an unknown aircraft', async () => {
  const company = await openTestCompany(gameServer);
  const travel = createTravelHandler(company);
  const places = () => company.read('SELECT current_airport_icao, parked_icao FROM user_status, owned_aircraft');
  expect(await travel('RKSI', 'RKPC', null)).toMatchObject({ ok: true, data: { current_airport_icao: 'RKPC' } });
  expect(places()).toEqual([{ current_airport_icao: 'RKPC', parked_icao: 'RKSI' }]);
  expect(await travel('RKPC', 'RKSI', 99)).toMatchObject({ ok: false, code: 'AIRCRAFT_NOT_MIGRATED' });
});
