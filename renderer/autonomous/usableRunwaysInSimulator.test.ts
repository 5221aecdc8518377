import { expect, test } from 'vitest';
import type { AirportFacilityResult, SimulatorAirport } from '../../rules/records/simulatorMessages.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { createMsfsRunwayVerifier, createPersistentValidIcaoCache } from './usableRunwaysInSimulator.ts';

const createStorage = (text: string | null = null) => {
  let stored = text;
  return {
    getItem: () => stored,
    setItem: (_: string, next: string) => {
      stored = next;
    },
  };
};

const answer = (hasLandableRunwayEnd: boolean): AirportFacilityResult => ({
  requestId: '',
  ok: true,
  facility: castPartialObject<SimulatorAirport>({ hasAirport: true, hasRunway: true, hasLandableRunwayEnd }),
});

test('the page asks the simulator about the runways of one airport at a time, and asks again only after a missing or incomplete answer', async () => {
  const storage = createStorage();
  const asked: string[] = [];
  let open = 0;
  let isAway = true;
  const request = async (icao: string): Promise<AirportFacilityResult> => {
    asked.push(icao);
    open += 1;
    expect(open).toBe(1);
    await Promise.resolve();
    open -= 1;
    if (icao === 'LOST' && isAway) throw new Error('TIMEOUT');
    // This answer reports success, but lacks the airport.
    if (icao === 'EMPT' && isAway) return castPartialObject<AirportFacilityResult>({ ok: true });
    return answer(icao !== 'GRAS');
  };
  const { verify } = createMsfsRunwayVerifier(request, createPersistentValidIcaoCache(storage));
  const ask = () => Promise.all(['RKPU', 'rkpu', 'LOST', 'EMPT', 'GRAS'].map(verify));
  expect(await ask()).toEqual(['valid', 'valid', 'unavailable', 'unavailable', 'invalid']);
  isAway = false;
  expect(await ask()).toEqual(['valid', 'valid', 'valid', 'valid', 'invalid']);
  expect(asked).toEqual(['RKPU', 'LOST', 'EMPT', 'GRAS', 'LOST', 'EMPT']);

  const afterRestart = createPersistentValidIcaoCache(storage);
  expect(['rkpu', 'LOST', 'GRAS'].map(afterRestart.has)).toEqual([true, true, false]);
});

test.each([['["RKPU"]'], ['{"RKPU":1}'], ['{'], ['null']])(
  'a stored list of checked airports is ignored if its format is invalid: %s',
  (stored) => {
    expect(createPersistentValidIcaoCache(createStorage(stored)).has('RKPU')).toBe(false);
  },
);
