import { expect, test, vi } from 'vitest';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const marker = { remove: vi.fn() };
const turn = vi.fn();
vi.mock('../aircraftSymbol.ts', () => ({ createAircraftSymbol: () => ({ turn, glideTo: vi.fn() }) }));
vi.mock('../gameMap.ts', () => ({ addMarker: () => marker, onMarkerPress: vi.fn() }));

const openMap = async (centresOnce = true) => {
  const page = await loadPage(null);
  const { useSimConnectStore } = await import('../../state/simConnectStore.ts');
  const { createFlownAircraftMarker } = await import('./flownAircraftMarker.ts');
  const jumpTo = vi.fn();
  const onMarker = vi.fn();
  const aircraft = createFlownAircraftMarker(castPartialObject({ jumpTo }), centresOnce, onMarker);
  page.useMissionStore.setState({ activeMission: castPartialObject({ id: 'm', departure: 'RKSI' }), phase: 'IN_FLIGHT' });
  const see = (sample: object | null) => {
    useSimConnectStore.setState({
      flightData: sample && castPartialObject({ latitude: 37, longitude: 127, heading: 90, ...sample }),
    });
    aircraft.draw();
    const records = page.takeCalls().filter(([member]) => member === 'recordFlight');
    return records.map(([, record]) => (record as { context: { marker_reason: string } }).context.marker_reason);
  };
  return { ...page, see, jumpTo, onMarker };
};

test('each time the aircraft disappears from the map, the reason is logged once', async () => {
  const { see, onMarker, useMissionStore } = await openMap();
  expect([see(null), see({}), see(null), see(null)]).toEqual([[], [], ['NO_TELEMETRY'], []]);
  expect([see({}), see({ latitude: Number.NaN })]).toEqual([[], ['INVALID_COORDINATES']]);
  see({});
  useMissionStore.setState({ phase: 'COMPLETED' });
  expect(see({})).toEqual(['NOT_FLYING']);
  expect(onMarker.mock.calls.map(([shown]) => shown !== null)).toEqual([true, false, true, false, true, false]);
});

test("the map centres on the player's aircraft only once, and not at all before the flight or if the map was opened to show something else", async () => {
  const own = await openMap();
  own.see({});
  own.see({ latitude: 38 });
  expect(own.jumpTo.mock.calls).toEqual([[{ center: { lat: 37, lon: 127 } }]]);
  const other = await openMap(false);
  other.see({});
  expect(other.jumpTo).not.toHaveBeenCalled();
  const parked = await openMap();
  parked.useMissionStore.setState({ phase: 'IDLE' });
  parked.see({});
  expect(parked.jumpTo).not.toHaveBeenCalled();
});

test('if the simulator reports no heading, the aircraft points in the direction of its movement', async () => {
  const { see } = await openMap();
  see({ heading: Number.NaN });
  see({ heading: Number.NaN, latitude: 36 });
  see({ heading: Number.NaN, latitude: 36 });
  expect(turn.mock.calls.slice(-3).map(([heading]) => Math.round(heading))).toEqual([0, 180, 180]);
});
