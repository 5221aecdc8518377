import { Point } from 'leaflet';
import { afterEach, expect, test, vi } from 'vitest';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';
import { createAircraftSymbol } from './aircraftSymbol.ts';

const element = { append: vi.fn(), checkVisibility: vi.fn(), animate: vi.fn() };
vi.mock('leaflet', () => ({
  Point: class {
    multiplyBy = () => this;
    subtract = () => this;
    add = () => this;
    distanceTo = () => 5;
  },
}));
vi.mock('./gameMap.ts', () => ({ textElement: () => element, createIconFromHtmlElement: vi.fn() }));
vi.mock('../widgets/lessMotion.ts', () => ({ wantsLessMotion: () => false }));

afterEach(() => vi.useRealTimers());

test('an aircraft’s symbol glides to its new position only while the player can see the map', () => {
  vi.useFakeTimers();
  stubVisiblePage();
  const symbol = createAircraftSymbol('of-crew');
  const glideWhen = (hasFocus: boolean, isMapShown: boolean) => {
    Object.assign(document, { hasFocus: () => hasFocus });
    element.checkVisibility.mockReturnValue(isMapShown);
    vi.advanceTimersByTime(10_000);
    const setLatLng = vi.fn();
    symbol.glideTo(
      castPartialObject({ latLngToLayerPoint: () => new Point(0, 0) }),
      castPartialObject({ getLatLng: vi.fn(), setLatLng }),
      [37, 127],
    );
    expect(setLatLng).toHaveBeenCalledWith([37, 127]);
    return element.animate.mock.lastCall?.[1].duration;
  };
  expect([glideWhen(true, true), glideWhen(false, true), glideWhen(true, false), glideWhen(true, true)]).toEqual([
    10_000, 0, 0, 10_000,
  ]);
});
