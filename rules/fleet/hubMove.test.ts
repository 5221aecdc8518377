import { expect, test } from 'vitest';
import { estimateAiHubMoveDurations } from './hubMove.ts';

const airports = new Map([
  ['WEST', { lat: 0, lon: 170 }],
  ['EAST', { lat: 0, lon: -170 }],
  ['HUB', { lat: 0, lon: 180 }],
  ['FAR', { lat: 0, lon: 120 }],
]);
const mission = { from_icao: 'WEST', to_icao: 'EAST', elapsed_sec: 1800, total_sec: 3600, server_session_id: 's1' };
const seconds = (nm: number, kts: number) => (nm / kts) * 180;

test('an aircraft half way over the 180° meridian is at the hub there, not on the other side of the globe', () => {
  expect(estimateAiHubMoveDurations(mission, 'HUB', airports, 100).nowMs).toBe(60_000);
});

test('the server moves at its own speed, in whole seconds; a local mission and the time after landing go by the aircraft', () => {
  const toFar = 60.04 * 60; // NM along the equator from the meridian to 120° E
  const server = estimateAiHubMoveDurations(mission, 'FAR', airports, 100);
  expect(server.nowMs).toBe(Math.round(seconds(toFar, 460)) * 1000);
  expect((server.reservedMs ?? 0) / 1000).toBeCloseTo(seconds(60.04 * 70, 100), -1);

  const local = estimateAiHubMoveDurations({ ...mission, server_session_id: null }, 'FAR', airports, 100);
  expect((local.nowMs ?? 0) / 1000).toBeCloseTo(seconds(toFar, 100), -1);
  expect(estimateAiHubMoveDurations(mission, 'EAST', airports, 100).reservedMs).toBe(0);
});

test('without an airport there is no estimate, except the shortest one for a local mission', () => {
  expect(estimateAiHubMoveDurations(mission, 'GONE', airports, 100)).toEqual({ nowMs: null, reservedMs: null });
  const local = { ...mission, server_session_id: null };
  expect(estimateAiHubMoveDurations(local, 'GONE', airports, 100)).toEqual({ nowMs: 60_000, reservedMs: null });
});
