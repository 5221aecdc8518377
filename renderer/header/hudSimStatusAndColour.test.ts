/*
 * Checks how the state of the simulator link becomes a status, when that status expires, and which
 * style it gets. The samples start from a healthy link and change one detail, so each row isolates
 * one check. All times are relative to a fixed `now`, which keeps the limits exact to the
 * millisecond.
 */
import { expect, test } from 'vitest';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { type HudSimStatus, hudSimStatus, hudSimTone, msUntilStale } from './hudSimStatusAndColour.ts';

const now = Date.UTC(2026, 0, 1);
const received = { latitude: 37, longitude: 126, altitude: 23, groundSpeed: 0, onGround: true, receivedAt: now };
/**
 * The sample comes last so that it can override the valid values. The cast lets rows pass data
 * that the type forbids, such as a missing `onGround`.
 */
const linkWith = (sample: object) => ({
  ...useSimConnectStore.getInitialState(),
  bridgeConnected: true,
  simConnected: true,
  flightData: { ...received, ...sample } as ReceivedFlightData,
});

// A sample may be exactly 5000 ms old, but one from the future counts as stale too. A rate of 0
// stays healthy because `hudSimStatus` replaces the rate with 1 before the check.
test.each<[object, HudSimStatus]>([
  [{}, 'HEALTHY'],
  [{ simRate: 0 }, 'HEALTHY'],
  [{ receivedAt: now - 5000 }, 'HEALTHY'],
  [{ receivedAt: now - 5001 }, 'DATA_STALE'],
  [{ receivedAt: now + 1 }, 'DATA_STALE'],
  [{ latitude: 90.1 }, 'INVALID_DATA'],
  [{ longitude: -181 }, 'INVALID_DATA'],
  [{ altitude: Number.NaN }, 'INVALID_DATA'],
  [{ groundSpeed: -1 }, 'INVALID_DATA'],
  [{ onGround: undefined }, 'INVALID_DATA'],
])('a simulator sample with %j results in the status %s', (sample, status) => {
  expect(hudSimStatus(linkWith(sample), now)).toBe(status);
});

test('the simulator’s status is checked again as soon as the last sample is too old', () => {
  const link = linkWith({ receivedAt: now - 1000 });
  // The sample is already 1000 ms old, so 4001 ms remain: after 4000 ms its age is 5000 and still
  // fine, one millisecond later it is stale.
  const staleIn = msUntilStale(link, 'HEALTHY', now) ?? 0;
  expect([staleIn - 1, staleIn].map((ms) => hudSimStatus(link, now + ms))).toEqual(['HEALTHY', 'DATA_STALE']);
  // Only a healthy status runs out by waiting, so no other status needs a timer.
  expect(msUntilStale(link, 'PAUSED', now)).toBeNull();
});

// A pause is no fault, so it keeps its normal style even during a mission.
test.each<[HudSimStatus, boolean, string]>([
  ['HEALTHY', true, 'connected'],
  ['BRIDGE_LOST', false, 'disconnected'],
  ['BRIDGE_LOST', true, 'mission-error'],
  ['PAUSED', true, 'disconnected'],
])('the simulator’s status %s (during a mission: %s) is shown in the style %s', (status, hasMission, tone) => {
  expect(hudSimTone(status, hasMission)).toBe(tone);
});
