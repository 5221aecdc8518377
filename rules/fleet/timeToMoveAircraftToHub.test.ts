import { expect, test } from 'vitest';
import { estimateAiHubMoveDurations } from './timeToMoveAircraftToHub.ts';

const airports = new Map([
  ['WEST', { lat: 0, lon: 170 }],
  ['EAST', { lat: 0, lon: -170 }],
  ['HUB', { lat: 0, lon: 180 }],
  ['FAR', { lat: 0, lon: 120 }],
]);
const mission = { from_icao: 'WEST', to_icao: 'EAST', elapsed_sec: 1800, total_sec: 3600, server_session_id: 's1' };
const seconds = (nm: number, kts: number) => (nm / kts) * 180;

test('an aircraft that is halfway between 170° east and 170° west counts as being at 180°, not at 0°', () => {
  expect(estimateAiHubMoveDurations(mission, 'HUB', airports, 100).nowMs).toBe(60_000);
});

test("if the server cancels an aircraft's mission, the aircraft moves to the hub at 460 knots, not at its own cruise speed", () => {
  const toFar = 60.04 * 60; // Nautical miles along the equator from 180° to 120° E.
  const server = estimateAiHubMoveDurations(mission, 'FAR', airports, 100);
  expect(server.nowMs).toBe(Math.round(seconds(toFar, 460)) * 1000);
  expect((server.reservedMs ?? 0) / 1000).toBeCloseTo(seconds(60.04 * 70, 100), -1);

  const local = estimateAiHubMoveDurations({ ...mission, server_session_id: null }, 'FAR', airports, 100);
  expect((local.nowMs ?? 0) / 1000).toBeCloseTo(seconds(toFar, 100), -1);
  expect(estimateAiHubMoveDurations(mission, 'EAST', airports, 100).reservedMs).toBe(0);
});

test("if the hub's position is unknown and the server doesn't control an aircraft, its move to the hub is estimated to take one minute", () => {
  expect(estimateAiHubMoveDurations(mission, 'GONE', airports, 100)).toEqual({ nowMs: null, reservedMs: null });
  const local = { ...mission, server_session_id: null };
  expect(estimateAiHubMoveDurations(local, 'GONE', airports, 100)).toEqual({ nowMs: 60_000, reservedMs: null });
});
