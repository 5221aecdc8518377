import { Point } from 'maplibre-gl';
import { afterEach, expect, test, vi } from 'vitest';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';
import { createAircraftSymbol } from './aircraftSymbol.ts';

const element = { append: vi.fn(), checkVisibility: vi.fn(), animate: vi.fn() };
const moveMarker = vi.hoisted(() => vi.fn());
vi.mock('./gameMap.ts', () => ({ textElement: () => element, moveMarker }));
vi.mock('../widgets/lessMotion.ts', () => ({ wantsLessMotion: () => false }));

afterEach(() => vi.useRealTimers());

test('an aircraft’s symbol glides to its new position only while the player can see the map', () => {
  vi.useFakeTimers();
  stubVisiblePage();
  const symbol = createAircraftSymbol('of-crew');
  const marker = castPartialObject<Parameters<typeof symbol.glideTo>[1]>({ getLngLat: vi.fn() });
  const place = { lat: 37, lon: 127 };
  const glideWhen = (hasFocus: boolean, isMapShown: boolean) => {
    Object.assign(document, { hasFocus: () => hasFocus });
    element.checkVisibility.mockReturnValue(isMapShown);
    vi.advanceTimersByTime(10_000);
    symbol.glideTo(castPartialObject({ project: () => new Point(0, 0) }), marker, place);
    expect(moveMarker).toHaveBeenLastCalledWith(marker, place);
    return element.animate.mock.lastCall?.[1].duration;
  };
  expect([glideWhen(true, true), glideWhen(false, true), glideWhen(true, false), glideWhen(true, true)]).toEqual([
    10_000, 0, 0, 10_000,
  ]);
});
