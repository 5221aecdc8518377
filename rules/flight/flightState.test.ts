import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import {
  isCompetitiveDepartureReady,
  isMissionTravelLocked,
  shouldAdvanceAiEmployeeProgress,
  shouldRunAiEmployeeRuntime,
} from './flightState.ts';

const ordinary = { isCompetitive: false };
const claimed = { isCompetitive: true, competitiveStartedAt: null };
const started = { isCompetitive: true, competitiveStartedAt: '2026-05-01 10:00:00' };

test.each([
  ['no mission', null, false, false, false],
  ['an ordinary mission', ordinary, true, false, true],
  ['a claimed contract', claimed, false, false, false],
  ['a started contract', started, true, true, true],
])('%s', (_, mission, locksTravel, runsWithoutTelemetry, runsWithTelemetry) => {
  expect(isMissionTravelLocked(mission, 'IDLE')).toBe(locksTravel);
  expect(isMissionTravelLocked(mission, 'COMPLETED')).toBe(false);
  expect(shouldRunAiEmployeeRuntime(mission, false)).toBe(runsWithoutTelemetry);
  expect(shouldRunAiEmployeeRuntime(mission, true)).toBe(runsWithTelemetry);
});

test('no grace time is spent before a contract has started', () => {
  const gate = vi.fn(() => true);
  expect(shouldAdvanceAiEmployeeProgress(claimed, gate)).toBe(false);
  expect(gate).not.toHaveBeenCalled();
  expect(shouldAdvanceAiEmployeeProgress(started, gate)).toBe(true);
  expect(gate).toHaveBeenCalledTimes(1);
});

test('a contract starts only where player and claimed aircraft stand at the departure', () => {
  const mission = {
    departure: 'RKSI',
    ...claimed,
    selectedAircraftId: 7,
    competitiveClaimedAircraftInstanceId: 'uuid',
  } as ActiveMission;
  const aircraft = {
    id: 7,
    server_instance_id: 'uuid',
    parked_icao: 'RKSI',
    ai_status: 'IDLE',
    remaining_life_hours: null,
  } as const;
  const isReady = (change: object, airport = 'RKSI') =>
    isCompetitiveDepartureReady(mission, airport, [
      { ...aircraft, id: 6 },
      { ...aircraft, ...change },
    ]);

  expect(isReady({})).toBe(true);
  expect(isReady({}, 'RKPC')).toBe(false);
  for (const fault of [
    { id: 8 },
    { server_instance_id: 'other' },
    { parked_icao: 'RKPC' },
    { ai_status: 'GROUNDED' },
    { remaining_life_hours: 0 },
  ]) {
    expect(isReady(fault)).toBe(false);
  }
  expect(isCompetitiveDepartureReady({ ...mission, competitiveStartedAt: 'now' }, 'RKSI', [aircraft])).toBe(false);
});
