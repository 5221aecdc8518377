import { expect, test } from 'vitest';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { economyEnabled, flightConnectionHealth } from './serverAndSimulatorStatus.ts';
import { castPartialObject } from './testStoresFilledFromSave.ts';

const now = 1_000_000;
const sample = (receivedAt: number) => castPartialObject<ReceivedFlightData>({ receivedAt });
const connected = { simConnected: true, bridgeConnected: true, pauseEx1: null, flightData: sample(now) };

test.each([
  [{}, 'HEALTHY'],
  [{ flightData: sample(now - 5000) }, 'HEALTHY'],
  [{ flightData: sample(now - 5001) }, 'DATA_STALE'],
  [{ flightData: sample(now + 1) }, 'DATA_STALE'],
  [{ flightData: castPartialObject<ReceivedFlightData>({}) }, 'HEALTHY'],
  [{ flightData: null }, 'DATA_STALE'],
  [{ pauseEx1: 1, flightData: null }, 'PAUSED'],
  [{ simConnected: false, pauseEx1: 1 }, 'SIM_LOST'],
  [{ bridgeConnected: false, pauseEx1: 1 }, 'BRIDGE_LOST'],
  [{ simConnected: null, bridgeConnected: false }, 'UNKNOWN'],
])('with the link state %j, the connection to the simulator counts as %s', (link, health) => {
  expect(flightConnectionHealth({ ...connected, ...link }, now)).toBe(health);
});

test.each([
  ['OFFLINE', true],
  ['READY', true],
  ['AUTHORITY_SYNC_PENDING', false],
  ['SYNC_ERROR', false],
] as const)(
  'money can be spent only while save and server agree, or while nobody is signed in (phase: %s, allowed: %s)',
  (phase, enabled) => {
    expect(economyEnabled({ phase })).toBe(enabled);
  },
);
