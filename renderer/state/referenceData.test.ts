import { expect, test, vi } from 'vitest';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { loadAirports, useAirports } from './referenceData.ts';

test('when several airports are loaded at the same time, the store changes only once', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const getByIcao = vi.fn(async (icao: string) => ({ icao }) as AirportWithRunways);
  getByIcao.mockRejectedValueOnce(new Error('DATABASE_BUSY'));
  vi.stubGlobal('window', { airportsAPI: { getByIcao } });
  const draw = vi.fn();
  useAirports.subscribe(draw);

  await Promise.all([loadAirports(['RKSI', 'RKPC', 'RKPC', 'RJTT']), loadAirports(['RJTT'])]);
  expect(Object.keys(useAirports.getState())).toEqual(['RKPC', 'RJTT']);
  expect([getByIcao, draw].map(({ mock }) => mock.calls.length)).toEqual([3, 1]);

  await loadAirports(['RKSI', 'RKPC']);
  expect(useAirports.getState()).toHaveProperty('RKSI');
  expect(getByIcao).toHaveBeenCalledTimes(4);
});
