/*
 * Guards the strings that decide whether a saved list of offers is still valid, and the reading of
 * such lists from JSON. A key is built from the rules and the dispatcher's inputs, joined with the
 * assigned aircraft, and compared with the current one. Reading accepts older forms of the list,
 * but throws when there is no list at all.
 */
import { expect, test } from 'vitest';
import {
  buildDispatcherKey,
  isMissionCacheContextCurrent,
  missionGenerationContextKey,
  parseStoredAirportMissionCache,
} from './storedOfferListValidity.ts';

test("a stored list of offers is shown again only if the rules and inputs for creating offers haven't changed", () => {
  const context = { dispatcherKey: 'k', assignedAircraftId: 12 };
  expect(missionGenerationContextKey(context)).toBe('k\u000012');
  expect(missionGenerationContextKey({ ...context, assignedAircraftId: null })).toBe('k\u0000null');
  // The copy shows that contexts are compared by content, not by identity.
  expect(isMissionCacheContextCurrent({ ...context }, context)).toBe(true);
  expect(isMissionCacheContextCurrent({ ...context, assignedAircraftId: null }, context)).toBe(false);
  expect(isMissionCacheContextCurrent(null, context)).toBe(false);
});

// Saves contain these strings. If their format changed, the game would throw away every stored list of offers.
test('the string that identifies the rules and inputs for a list of offers keeps its format', () => {
  const rules =
    'single-arr-hub-v1|msfs-20261104|range-search-v1|positive-capacity-v1|general-time-bands-20261020-v1|lf-30-100-d09-bounded-5pp-v1';
  const none = { hubIcaos: [], slotBonus: 0, isEffective: false, loadFactorFloor: 0 };
  // Without hubs the field stays empty but keeps its separators, so the later fields don't shift.
  expect(buildDispatcherKey(none)).toBe(`${rules}||0|false|0`);
  const some = { hubIcaos: ['RKSI', 'RKPC'], slotBonus: 3, isEffective: true, loadFactorFloor: 0.72 };
  expect(buildDispatcherKey(some)).toBe(`${rules}|RKSI,RKPC|3|true|0.72`);
});

test('lists of offers can also be read from the saves of older versions', () => {
  const generationContext = { dispatcherKey: 'k', assignedAircraftId: null };
  const read = (stored: unknown) => parseStoredAirportMissionCache(JSON.stringify(stored));

  expect(read([])).toEqual({ missions: [], generationContext: null });
  const oldest = { id: 'm', departure: 'RKSI', arrival: 'RKPC', missionType: 'PAX', aircraftCategory: 'Jet' };
  // The empty entry is dropped without spoiling the rest, and the missing load factor and
  // variation get fixed defaults.
  expect(read([oldest, {}]).missions).toEqual([{ ...oldest, loadFactor: 0.85, variation: 0.9375 }]);
  expect(read({ missions: [], generationContext })).toEqual({ missions: [], generationContext });
  // A malformed context doesn't cost the player the list: it is read as null, which then counts as
  // outdated.
  expect(
    read({ missions: [], generationContext: { ...generationContext, assignedAircraftId: '7' } }).generationContext,
  ).toBeNull();
  expect(() => read({})).toThrow('Invalid airport mission cache missions');
  // The anchors matter, because a plain string would also match the longer message of the line
  // above.
  expect(() => read(null)).toThrow(/^Invalid airport mission cache$/);
  expect(() => parseStoredAirportMissionCache('{')).toThrow(SyntaxError);
});
