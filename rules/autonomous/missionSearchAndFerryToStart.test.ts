import { expect, test } from 'vitest';
import {
  getAiSearchFerry,
  isAiSearchInterruptible,
  isWaitingToSearchAgain,
  parseAiSearch,
} from './missionSearchAndFerryToStart.ts';

const candidate = {
  departure: 'RJTT',
  arrival: 'RKSI',
  missionType: 'PAX',
  aircraftCategory: 'Jet',
  loadFactor: 0.8,
  variation: 1,
  durationOffsetMin: 0,
};
const plan = {
  version: 1,
  id: 'p',
  origin: 'RJBB',
  context: '',
  phase: 'ferry',
  rolls: { RJTT: true },
  candidate,
  retryAfterAt: null,
};

test("a hired crew's stored plan for finding a mission is ignored if any part of it is damaged", () => {
  expect(parseAiSearch(JSON.stringify({ ...plan, extra: 1 }))).toEqual({ ...plan, extra: 1 });
  expect(parseAiSearch({ ...plan, rolls: {}, candidate: undefined })).not.toBeNull();

  const damaged = [
    null,
    '',
    'not json',
    '[]',
    { ...plan, version: '1' },
    { ...plan, phase: 'toString' },
    { ...plan, rolls: { RJTT: 1 } },
    { ...plan, rolls: [] },
    { ...plan, retryAfterAt: undefined },
    { ...plan, candidate: { ...candidate, loadFactor: '0.8' } },
  ];
  for (const stored of damaged) expect(parseAiSearch(stored), JSON.stringify(stored)).toBeNull();
});

test("the player can stop a hired crew's search for a mission unless the aircraft is already flying to another airport", () => {
  const phases = ['searching', 'candidate', 'ferry', 'ready', 'waiting', 'hub_move', 'unknown'];
  const stoppable = phases.filter((phase) => isAiSearchInterruptible({ ...plan, phase }));
  expect(stoppable).toEqual(['searching', 'candidate', 'ready', 'waiting']);
});

test("a hired crew that has found no mission searches again within five minutes, even if the computer's clock is put back", () => {
  const resting = { phase: 'waiting', retryAfterAt: 1_000_000 } as const;
  const looks = [999_999, 700_000, 1_000_000, 699_999, -86_400_000];
  expect(looks.map((now) => isWaitingToSearchAgain(resting, now))).toEqual([true, true, false, false, false]);
});

test('an aircraft counts as flying to its next mission only if its destination is the airport where that mission begins', () => {
  const flying = {
    ai_search_json: JSON.stringify(plan),
    ai_status: 'TRANSIT',
    status: 'FERRY',
    hub_move_eta: null,
    transit_to_icao: 'RJTT',
    transit_from_icao: null,
    parked_icao: 'RJBB',
  } as const;
  expect(getAiSearchFerry(flying)).toEqual(plan);

  const others = [
    { hub_move_eta: '2026-05-01T10:00:00Z' },
    { status: 'DELIVERY' },
    { transit_to_icao: 'RKSI' },
    { transit_from_icao: 'RKSI' },
    { ai_search_json: JSON.stringify({ ...plan, phase: 'ready' }) },
    { ai_search_json: null },
  ] as const;
  for (const other of others) expect(getAiSearchFerry({ ...flying, ...other })).toBeNull();
});
