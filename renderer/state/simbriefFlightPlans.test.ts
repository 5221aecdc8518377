import { expect, test, vi } from 'vitest';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import type { PlannedRoute } from './missionStoreTypes.ts';
import type { AircraftRecognition } from './recogniseSimulatorAircraft.ts';
import { fetchFlightPlan, formatRoute, parseSimbriefFixes, simbriefDispatchUrl } from './simbriefFlightPlans.ts';
import { useSimConnectStore } from './simConnectStore.ts';

test.each([
  [undefined, []],
  [{ ident: ' ABC ', pos_lat: '37.5', pos_long: '127.1' }, [{ ident: 'ABC', lat: 37.5, lon: 127.1 }]],
  [[{ lat: 1, lon: 2 }, null, 5, { pos_lat: '', lat: 10, lon: 1 }, { lat: 91, lon: 0 }], [{ ident: '', lat: 1, lon: 2 }]],
])('only valid waypoints are read from the flight plan %j', (raw, fixes) => expect(parseSimbriefFixes(raw)).toEqual(fixes));

test.each([
  ['ALPHA1 KILO DCT LIMA BRAVO2', 'RWY 33L ALPHA1 KILO DCT LIMA BRAVO2 RWY 27'],
  ['KILO DCT LIMA', 'RWY 33L ALPHA1 KILO DCT LIMA BRAVO2 RWY 27'],
])('the route "%s" is shown with its runways, SID and STAR', (route, line) => {
  const plan = { route, routeSid: 'ALPHA1', routeStar: 'BRAVO2', depRwy: '33L', arrRwy: '27' };
  expect(formatRoute(plan as PlannedRoute)).toBe(line);
});

test('the link to the flight planning page names the aircraft type only if the loaded aircraft is known for certain', () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const identity = { title: 'Airliner', atcType: 'WL', atcModel: 'A1', liveryName: 'Blue', liveryFolder: 'blue' };
  const match = { matched: true, aircraft_id: 'TP011', display_name: '', category: 'Turboprop', engine_count: 2, score: 1 };
  const recognition = { ...match, sourceIdentity: identity } as AircraftRecognition;
  const flightData = { ...identity, receivedAt: Date.now() } as ReceivedFlightData;
  const typeAt = (change: object) => {
    useSimConnectStore.setState({ bridgeConnected: true, simConnected: true, simState: 1, flightData, ...change });
    return new URL(simbriefDispatchUrl('7 & 8', 'RKPU', 'RKPC', recognition)).searchParams.get('type');
  };
  expect(typeAt({})).toBe('AT76');
  expect(typeAt({ simState: 0 })).toBeNull();
  expect(typeAt({ flightData: { ...flightData, liveryFolder: 'red' } })).toBeNull();
  expect(typeAt({ flightData: { ...flightData, receivedAt: Date.now() - 6000 } })).toBeNull();
  expect(simbriefDispatchUrl('7 & 8', 'RKPU', 'RKPC', null)).toContain('pid=7+%26+8&orig=RKPU&dest=RKPC');
  vi.useRealTimers();
});

test('a player without a flight plan, or with a wrong id, reads what to do', async () => {
  vi.stubGlobal('window', { httpAPI: { get: () => Promise.reject(new Error('HTTP_STATUS:400')) } });
  await expect(fetchFlightPlan('username')).rejects.toThrow('SimBrief ID');
  vi.unstubAllGlobals();
});
