import { expect, test } from 'vitest';
import type { AircraftAiStatus } from '../records/aircraft.ts';
import {
  type AircraftEvent,
  type AircraftStateColumns,
  aircraftEvents,
  computeAircraftColumnsAfterEvent,
  computeNextAircraftState,
  isDispatchCountdownOver,
  isDispatchCrewLocked,
  timeUntilNextAiCheck,
} from './aircraftStateAndDispatchChecks.ts';

type Wishes = '' | 'hub' | 'wait' | 'hub wait';
const withWishes = (state: AircraftAiStatus, wishes: Wishes) => ({
  state,
  hub_move_reserved: wishes.includes('hub'),
  wait_after_mission: wishes.includes('wait'),
});

// All transitions that are allowed. Any other must be refused.
const ways: [AircraftAiStatus, Wishes, AircraftEvent, AircraftAiStatus, Wishes][] = [
  ['IDLE', '', 'FORCE_AWAITING_APPROVAL', 'AWAITING_APPROVAL', ''],
  ['IDLE', '', 'RETURN_TO_IDLE', 'IDLE', ''],
  ['IDLE', '', 'AI_MISSION_ASSIGNED', 'ON_MISSION_AI', ''],
  ['AWAITING_APPROVAL', '', 'USER_MAINTENANCE_START', 'MAINTENANCE', ''],
  ['AWAITING_APPROVAL', '', 'USER_TRANSIT_START', 'TRANSIT', ''],
  ['AWAITING_APPROVAL', '', 'USER_APPROVE_DISPATCH', 'DISPATCH_COUNTDOWN', ''],
  ['AWAITING_APPROVAL', '', 'RETURN_TO_IDLE', 'IDLE', ''],
  ['AWAITING_APPROVAL', 'hub', 'USER_TRANSIT_START', 'TRANSIT', ''],
  ['AWAITING_APPROVAL', 'hub', 'CANCEL_HUB_MOVE_RESERVE', 'AWAITING_APPROVAL', ''],
  ['DISPATCH_COUNTDOWN', '', 'USER_CANCEL_DISPATCH', 'AWAITING_APPROVAL', ''],
  ['DISPATCH_COUNTDOWN', '', 'DISPATCH_COUNTDOWN_EXPIRED', 'IDLE', ''],
  ['ON_MISSION_AI', 'hub wait', 'FORCE_IDLE', 'IDLE', ''],
  ['ON_MISSION_AI', 'hub wait', 'USER_FORCE_TRANSIT', 'TRANSIT', ''],
  ['ON_MISSION_AI', 'hub wait', 'WAIT_AFTER_MISSION', 'ON_MISSION_AI', 'wait'],
  ['ON_MISSION_AI', 'hub wait', 'CANCEL_WAIT_AFTER_MISSION', 'ON_MISSION_AI', 'hub'],
  ['ON_MISSION_AI', 'hub wait', 'RESERVE_HUB_MOVE', 'ON_MISSION_AI', 'hub'],
  ['ON_MISSION_AI', 'hub wait', 'CANCEL_HUB_MOVE_RESERVE', 'ON_MISSION_AI', ''],
  ['ON_MISSION_AI', 'hub wait', 'AI_MISSION_COMPLETED', 'AWAITING_APPROVAL', ''],
  ['ON_MISSION_AI', 'hub', 'AI_MISSION_COMPLETED', 'AWAITING_APPROVAL', 'hub'],
  ['ON_MISSION_AI', '', 'AI_MISSION_COMPLETED', 'IDLE', ''],
  ['TRANSIT', '', 'FORCE_AWAITING_APPROVAL', 'AWAITING_APPROVAL', ''],
  ['TRANSIT', '', 'TRANSIT_ARRIVED', 'AWAITING_APPROVAL', ''],
  ['MAINTENANCE', '', 'MAINTENANCE_COMPLETED', 'AWAITING_APPROVAL', ''],
];

test.each(ways)(
  'an event changes the state of an aircraft (old state: %s, planned next: "%s", event: %s, new state: %s, planned next: "%s")',
  (state, wishes, event, next, nextWishes) => {
    expect(computeNextAircraftState(withWishes(state, wishes), event)).toEqual(withWishes(next, nextWishes));
  },
);

test("an event is refused if the aircraft's present state doesn't allow it", () => {
  const states: AircraftAiStatus[] = [
    'IDLE',
    'DISPATCH_COUNTDOWN',
    'ON_MISSION_AI',
    'TRANSIT',
    'MAINTENANCE',
    'AWAITING_APPROVAL',
  ];
  for (const state of states) {
    expect(computeNextAircraftState(withWishes(state, 'hub'), 'LIFE_DEPLETED')).toEqual(withWishes('GROUNDED', ''));
  }

  for (const state of [...states, 'GROUNDED'] as const) {
    const allowed = ways
      .filter(([from, wishes]) => from === state && (state === 'ON_MISSION_AI' || !wishes))
      .map((way) => way[2]);
    const refused = aircraftEvents.filter(
      (event) => !allowed.includes(event) && (event !== 'LIFE_DEPLETED' || state === 'GROUNDED'),
    );
    for (const event of refused) {
      expect(() => computeNextAircraftState(withWishes(state, ''), event)).toThrow(
        `[AircraftAiState] invalid transition: state=${state} event=${event}`,
      );
    }
  }
});

test("while an aircraft waits for its move to the hub, it can't be sent on missions", () => {
  for (const event of ['RETURN_TO_IDLE', 'USER_APPROVE_DISPATCH', 'FORCE_AWAITING_APPROVAL'] as const) {
    expect(() => computeNextAircraftState(withWishes('AWAITING_APPROVAL', 'hub'), event)).toThrow('HUB_RETURN_PENDING');
  }
});

test('a new aircraft is parked at first, or in transit if it still has to be delivered', () => {
  expect(computeNextAircraftState(null, 'PURCHASE_INSTANT')).toEqual(withWishes('AWAITING_APPROVAL', ''));
  expect(computeNextAircraftState(null, 'PURCHASE_FERRY')).toEqual(withWishes('TRANSIT', ''));
  expect(() => computeNextAircraftState(null, 'RETURN_TO_IDLE')).toThrow(
    '[AircraftAiState] invalid event "RETURN_TO_IDLE" for a not-yet-existing aircraft (current=null)',
  );
});

test("once the player has approved the dispatch of an aircraft, its crew can't be changed until take-off", () => {
  const anchor = Date.parse('2026-05-01T10:00:00Z');
  const clock = { now: anchor + 10_000, aiCheckAnchorAt: anchor };
  const parked: AircraftStateColumns = {
    ai_status: 'AWAITING_APPROVAL',
    hub_move_reserved: 0,
    wait_after_mission: 0,
    dispatch_countdown_until: '2026-05-01T09:00:00.000Z',
    hub_move_eta: '2026-05-01T09:00:00.000Z',
  };
  expect(isDispatchCrewLocked(parked)).toBe(false);

  // The countdown lasts at least a minute, and then until the interface next looks for aircraft to dispatch.
  const countdown = computeAircraftColumnsAfterEvent(parked, 'USER_APPROVE_DISPATCH', clock);
  expect(countdown).toMatchObject({ dispatch_countdown_until: '2026-05-01T10:02:00.000Z', hub_move_eta: null });
  expect(isDispatchCrewLocked(countdown)).toBe(true);

  const until = countdown.dispatch_countdown_until ?? '';
  const end = Date.parse(until);
  const looks = [clock.now, end - 60_000, end - 50, end, clock.now - 3_600_000];
  expect(looks.map((now) => isDispatchCountdownOver(until, now))).toEqual([false, false, true, true, true]);

  const expired = computeAircraftColumnsAfterEvent(countdown, 'DISPATCH_COUNTDOWN_EXPIRED', clock);
  expect(expired).toMatchObject({ ai_status: 'IDLE', dispatch_countdown_until: '2026-05-01T10:02:00.000Z' });
  expect(isDispatchCrewLocked(expired)).toBe(true);

  for (const event of ['AI_MISSION_ASSIGNED', 'RETURN_TO_IDLE'] as const) {
    expect(isDispatchCrewLocked(computeAircraftColumnsAfterEvent(expired, event, clock))).toBe(false);
  }
});

test.each([
  [null, 5_000, 0],
  [0, 125_000, 55_000],
  [0, 120_000, 0],
])(
  'the game looks every minute for aircraft that can depart (last check: %s ms, now: %i ms, time until the next check: %i ms)',
  (anchor, now, wait) => {
    expect(timeUntilNextAiCheck(anchor, now)).toBe(wait);
  },
);
