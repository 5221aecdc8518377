import { beforeEach, expect, test, vi } from 'vitest';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { checkAiMissionProximity, checkFerryProximity } from '../shell/effects/aircraftNearDestinationNotices.ts';
import { formatArrivalDurationSec, formatDurationSec, logAiAccepted, logAiCompleted, logAiSearchFerry } from './eventLogLines.ts';
import { useEventLogStore } from './eventLogStore.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { castPartialObject } from './testStoresFilledFromSave.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
const begin = useEventLogStore.getState();
beforeEach(() => useEventLogStore.setState({ events: [], notifiedKeys: new Set() }));
const readMessages = () => useEventLogStore.getState().events.map(({ message }) => message);

test('the event log keeps only the newest 40 lines', () => {
  for (let n = 1; n <= 41; n++) begin.addEvent('system', `line ${n}`);
  const { events } = useEventLogStore.getState();
  expect([events.length, events[0]?.message, events.at(-1)?.id]).toEqual([40, 'line 2', 41]);
});

test.each([
  [{ registration: 'HL1234' }, { captainName: 'Kim', copilotName: 'Lee' }, 'C172 (HL1234 / Capt. Kim, F/O Lee)'],
  [{ registration: ' HL1234 ' }, { captainName: ' ' }, 'C172 (HL1234)'],
  [{ registration: null, reg: ' ' }, { copilotName: 'Lee' }, 'C172 (F/O Lee)'],
  [{ registration: null, reg: 'HL1' }, {}, 'C172 (HL1)'],
  [{ short_name: '' }, {}, 'Skyhawk'],
])('an aircraft with the fields %j and the crew %j appears in the log as "%s"', (aircraft, crew, label) => {
  expect(formatAircraftLabel({ short_name: 'C172', name: 'Skyhawk', ...aircraft }, crew)).toBe(label);
});

test.each([
  [3599, '1h 0m', '1:00'],
  [7199, '2h 0m', '2:00'],
  [3725, '1h 2m', '1:02'],
  [90, '2m', '0:02'],
  [-5, '0m', '0:00'],
])('%d seconds are written as "%s" for a duration, and as "%s" for the time until an arrival', (seconds, duration, arrival) => {
  expect([formatDurationSec(seconds), formatArrivalDurationSec(seconds)]).toEqual([duration, arrival]);
  expect(formatArrivalDurationSec(Number.NaN)).toBe('0:00');
});

test('the event log shows the airport codes that the simulator uses', () => {
  logAiCompleted('C172', 'UTSS', -38);
  expect(readMessages()).toEqual(['C172 arrived at UZSS. Reward -$38']);
});

test("the log highlights the expected reward of a hired crew's mission", () => {
  logAiAccepted('C172', 'RKSI', 'RJTT', 3600, 1234.4);
  const reward = '\u0001Est. reward $1,234\u0002';
  expect(readMessages()).toEqual([`C172 accepted a mission RKSI → RJTT and is departing. ETE 1h 0m · ${reward}`]);
});

test("an aircraft's approach and its landing are each logged only once per flight", () => {
  const minute = 60_000;
  const linesAfter = (check: () => void) => {
    const before = readMessages().length;
    check();
    return readMessages().slice(before);
  };
  const mission = (remainMs: number) => () => checkAiMissionProximity([{ missionId: 1, acName: 'A', toIcao: 'RKSI', remainMs }]);
  const ferry = (etaIso: string, isHubMove: boolean, remainMs: number) => () =>
    checkFerryProximity([{ aircraftId: 1, acName: 'F', toIcao: 'RKSI', etaIso, isHubMove, remainMs }]);
  expect(linesAfter(mission(20 * minute))).toEqual(['A approaching RKSI.']);
  expect(linesAfter(mission(19 * minute))).toEqual([]);
  expect(linesAfter(mission(4 * minute))).toEqual(['A landing at RKSI.']);
  expect(linesAfter(ferry('one', false, 20 * minute))).toEqual([]);
  expect(linesAfter(ferry('one', false, 20_000))).toEqual(['F approaching RKSI.', 'F landing at RKSI.']);
  expect(linesAfter(ferry('two', true, 20 * minute))).toEqual(['F approaching RKSI.']);
  expect(linesAfter(ferry('three', true, Number.NaN))).toEqual([]);
});

test("a hired crew's flight to the departure airport of its next mission is logged only once", () => {
  const flying = (id: string) => {
    const candidate = { departure: 'RJTT', arrival: 'RKSI', missionType: 'PAX', aircraftCategory: 'Single' };
    const numbers = { loadFactor: 1, variation: 1, durationOffsetMin: 0 };
    const plan = { version: 1, id, origin: 'RKPC', context: '', phase: 'ferry', rolls: {}, retryAfterAt: null };
    return castPartialObject<OwnedAircraft>({
      id: 1,
      short_name: 'C172',
      name: '',
      ai_status: 'TRANSIT',
      status: 'FERRY',
      hub_move_eta: null,
      transit_from_icao: 'RKPC',
      transit_to_icao: 'RJTT',
      ai_search_json: JSON.stringify({ ...plan, candidate: { ...candidate, ...numbers } }),
    });
  };
  for (const search of ['one', 'one', 'two']) logAiSearchFerry(flying(search));
  logAiSearchFerry({ ...flying('three'), ai_status: 'IDLE' });
  const line = 'C172 is ferrying to another airport to accept a mission (RKPC → RJTT).';
  expect(readMessages()).toEqual([line, line]);
});
