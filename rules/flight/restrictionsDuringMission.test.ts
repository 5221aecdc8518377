import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import {
  findContractStartObstacle,
  isCompetitiveDepartureReady,
  isMissionTravelLocked,
  shouldAdvanceAiEmployeeProgress,
  shouldRunAiEmployeeRuntime,
} from './restrictionsDuringMission.ts';

const ordinary = { isCompetitive: false };
const claimed = { isCompetitive: true, competitiveStartedAt: null };
const started = { isCompetitive: true, competitiveStartedAt: '2026-05-01 10:00:00' };

test.each([
  ['no mission', null, false, false, false],
  ['an ordinary mission', ordinary, true, false, true],
  ['a claimed contract', claimed, false, false, false],
  ['a started contract', started, true, true, true],
])(
  "during a mission, the player can't travel to another airport without flying there, but hired crews can work (the player has %s)",
  (_, mission, locksTravel, runsWithoutTelemetry, runsWithTelemetry) => {
    expect(isMissionTravelLocked(mission, 'IDLE')).toBe(locksTravel);
    expect(isMissionTravelLocked(mission, 'COMPLETED')).toBe(false);
    expect(shouldRunAiEmployeeRuntime(mission, false)).toBe(runsWithoutTelemetry);
    expect(shouldRunAiEmployeeRuntime(mission, true)).toBe(runsWithTelemetry);
  },
);

test("the flights of hired crews don't progress while the player has a contract that hasn't started yet", () => {
  const gate = vi.fn(() => true);
  expect(shouldAdvanceAiEmployeeProgress(claimed, gate)).toBe(false);
  expect(gate).not.toHaveBeenCalled();
  expect(shouldAdvanceAiEmployeeProgress(started, gate)).toBe(true);
  expect(gate).toHaveBeenCalledTimes(1);
});

test('a contract can start only when the player and the aircraft for the contract are at the departure airport', () => {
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
  const judge = (change: object, airport = 'RKSI') => {
    const fleet = [
      { ...aircraft, id: 6 },
      { ...aircraft, ...change },
    ];
    return [isCompetitiveDepartureReady(mission, airport, fleet), findContractStartObstacle(mission, airport, fleet)?.textKey];
  };

  expect(judge({})).toEqual([true, undefined]);
  expect(judge({}, 'RKPC')).toEqual([false, 'miss_err_not_at_departure']);
  for (const [fault, reason] of [
    [{ id: 8 }, 'miss_err_aircraft_nf'],
    [{ server_instance_id: 'other' }, 'miss_err_aircraft_nf'],
    [{ parked_icao: 'RKPC' }, 'miss_err_not_here'],
    [{ ai_status: 'GROUNDED' }, 'miss_err_grounded'],
    [{ remaining_life_hours: 0 }, 'miss_err_grounded'],
  ] as const) {
    expect(judge(fault)).toEqual([false, reason]);
  }
  expect(isCompetitiveDepartureReady({ ...mission, competitiveStartedAt: 'now' }, 'RKSI', [aircraft])).toBe(false);
});
