import { expect, test } from 'vitest';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { mergeFlightSafetyProgress } from './mergeFlightProgressFromPage.ts';

const settlement = { net_earned: 500 } as ServerSettlement;
const ready = { requested: true, ready: true, settlement, blockedCode: null, confirmedAt: 100 };
const { confirmedAt: _, ...undated } = ready;
const crashAt = (crashDetectedAt: number) => ({
  landingDetection: { crashDetected: true, crashDetectedAt, touchdownValid: false, touchdownFpm: 90 },
});
const blocked = { ready: false, settlement: null, blockedCode: 'FLIGHT_CRASHED' };
const crashed = { crashDetected: true, touchdownValid: false };

test.each<[string, StoredMissionProgress | null, StoredMissionProgress | null, object, ServerSettlement?]>([
  [
    'the settlement counts when the crash came later',
    { settlementPrep: ready, landingDetection: { touchdownValid: true } },
    crashAt(100.5),
    { settlementPrep: ready, landingDetection: { crashDetected: false, touchdownValid: true, touchdownFpm: 90 } },
    settlement,
  ],
  [
    'the crash counts when the settlement came later',
    { settlementPrep: ready },
    crashAt(99.5),
    { settlementPrep: blocked, landingDetection: crashed },
  ],
  ['an undated settlement beats a crash', { settlementPrep: undated }, crashAt(1), { settlementPrep: undated }, settlement],
  ['the first of two crashes counts', crashAt(7), crashAt(9), { landingDetection: { ...crashed, crashDetectedAt: 7 } }],
  [
    'a crash counts although the page leaves it out',
    crashAt(7),
    {},
    { landingDetection: { ...crashed, crashDetectedAt: 7 }, settlementPrep: blocked },
  ],
  ['a settlement cannot be undone', { settlementPrep: ready }, { settlementPrep: blocked }, { settlementPrep: ready }],
  [
    'an invalid flight stays invalid',
    { flightValidation: { invalidated: true } },
    { flightValidation: { invalidated: false, totalFlownNm: 9 } },
    { flightValidation: { invalidated: true, totalFlownNm: 9 } },
  ],
  [
    'the type of the aircraft that took off stays',
    { fuelAircraftTypeId: 'SP002' },
    { fuelAircraftTypeId: 'AL001' },
    { fuelAircraftTypeId: 'SP002' },
  ],
])(
  "progress that the page saves can't undo earlier events of the flight: %s",
  (_name, stored, incoming, expected, readySettlement) => {
    const merged = mergeFlightSafetyProgress(stored, incoming);
    expect(merged.progress).toMatchObject(expected);
    expect(merged.readySettlement).toBe(readySettlement);
  },
);

test("the page can't set the aircraft type that decides the price of the fuel", () => {
  expect(mergeFlightSafetyProgress(null, { fuelAircraftTypeId: 'AL001' })).toEqual({ progress: {} });
});
