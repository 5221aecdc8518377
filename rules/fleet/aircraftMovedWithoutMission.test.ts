import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { calcTransitProgress, getAircraftTransitInfo, getAllTransitingAircraft } from './aircraftMovedWithoutMission.ts';

const parked = {
  status: '대기중',
  dealer_icao: 'KLAX',
  ferry_eta: '2026-05-01T12:00:00Z',
  transit_eta: null,
  transit_started_at: '2026-05-01T10:00:00Z',
  transit_from_icao: null,
  transit_to_icao: null,
  transit_from_lat: null,
  transit_from_lon: null,
} as const;
const delivery = { ...parked, status: 'DELIVERY' } as const;
const moving = { ...parked, transit_eta: '2026-05-01T11:00:00Z', transit_from_icao: 'RJTT' };

test('an aircraft in transit or on its delivery flight counts as moving', () => {
  expect(getAircraftTransitInfo(parked, 'RKSI')).toBeNull();
  expect(getAircraftTransitInfo(delivery, 'RKSI')).toMatchObject({
    fromIcao: 'KLAX',
    toIcao: 'RKSI',
    etaIso: delivery.ferry_eta,
  });
  expect(getAircraftTransitInfo(moving, 'RKSI')).toMatchObject({ fromIcao: 'RJTT', toIcao: 'RKSI', etaIso: moving.transit_eta });
  expect(getAircraftTransitInfo(moving, null)).toMatchObject({ toIcao: '' });
  expect(getAllTransitingAircraft([parked, moving, delivery], 'RKSI').map(({ fromIcao }) => fromIcao)).toEqual(['RJTT', 'KLAX']);
});

test.each([
  ['2026-05-01T10:00:00Z', '2026-05-01T14:00:00Z', 0.5],
  ['2026-05-01T13:00:00Z', '2026-05-01T14:00:00Z', 0],
  ['2026-05-01T10:00:00Z', '2026-05-01T11:00:00Z', 1],
  ['2026-05-01T13:00:00Z', '2026-05-01T13:00:00Z', 1],
  ['2026-05-01T10:00:00Z', 'soon', null],
  [null, '2026-05-01T14:00:00Z', null],
])(
  'the progress of an aircraft that moves to another airport is calculated from the time (start: %s, end: %s, progress at noon: %s)',
  (startedAt, etaIso, progress) => {
    const noon = parseServerTimeMs('2026-05-01T12:00:00Z');
    expect(calcTransitProgress({ fromIcao: null, toIcao: '', startedAt, etaIso }, noon)).toBe(progress);
  },
);
