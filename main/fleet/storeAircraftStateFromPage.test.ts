import { expect, test } from 'vitest';
import type { AircraftChangeInSave } from '../../bridge/v1/syncWithServer.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { insertMirrorRow } from '../mirror/mirrorRows.ts';
import { createMovementProjections } from '../mirror/movementProjection.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { type AircraftStateChangeServices, createAircraftStateChangeHandler } from './storeAircraftStateFromPage.ts';

const countdown = '2026-01-01T00:01:00.000Z';
const pending = (endpoint: string, fingerprint: string) => ({ accountRequests: () => [{ endpoint, fingerprint }] });

interface Case {
  /** The columns in which the stored aircraft differs from a parked one that waits for the player's approval. */
  readonly stored?: Partial<OwnedAircraftRow>;
  readonly isFlying?: boolean;
  readonly services?: Partial<AircraftStateChangeServices>;
  readonly intent: Partial<AircraftChangeInSave> & Pick<AircraftChangeInSave, 'event'>;
}

const decide = ({ stored = {}, isFlying = false, services = {}, intent }: Case) => {
  const played = createSaveWithSimulatedPage();
  const { gameState: db, clock } = played;
  const aircraft = { id: 1, status: '대기중', ai_status: 'AWAITING_APPROVAL', server_instance_id: 'a', ...stored } as const;
  insertMirrorRow(db, 'owned_aircraft', aircraft);
  if (isFlying) {
    db.exec(`INSERT INTO ai_missions (pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type, distance_nm,
      reward, cruise_speed_kts, total_sec, started_at) VALUES (1, 1, 'SP002', 'A', 'B', 'PAX', 1, 0, 1, 1, '')`);
  }
  const answer = createAircraftStateChangeHandler({
    ...played,
    ...createMovementProjections(played),
    accountRequests: () => [],
    hasProjectionFailure: () => false,
    crewRosterRequestsInFlight: () => 0,
    authorityStatus: () => ({ phase: 'READY' }),
    ownsCanonicalSave: () => true,
    ...services,
  })({ id: 1, expectedState: aircraft.ai_status, expectedCountdown: stored.dispatch_countdown_until ?? null, ...intent });
  const [after] = answer.projection.aircraft;
  return { code: answer.ok ? null : answer.code, after, now: clock.now() };
};

test("the countdown to an approved take-off ends exactly at one of the page's regular checks of the fleet", () => {
  const now = Date.UTC(2024, 0, 1);
  const { after } = decide({ intent: { event: 'USER_APPROVE_DISPATCH', aiCheckAnchorAt: now - 10_000 } });
  expect(after).toMatchObject({
    ai_status: 'DISPATCH_COUNTDOWN',
    dispatch_countdown_until: new Date(now + 110_000).toISOString(),
  });
});

test("an aircraft is shown with the catalogue's current data, not with old data from the save", () => {
  const old = { aircraft_id: 'AL022', max_pax: 100, cargo_capacity_kg: 5 };
  const { after } = decide({ stored: old, intent: { event: 'USER_APPROVE_DISPATCH' } });
  expect(after).toMatchObject({ max_pax: 189, cargo_capacity_kg: 20_500, image_key: 'AL022' });
});

const onMission = { ai_status: 'ON_MISSION_AI' } as const;
const atLanding = { ai_status: 'AWAITING_APPROVAL', hub_move_reserved: 1 } as const;
const takingOff = { ai_status: 'IDLE', dispatch_countdown_until: countdown } as const;
const goIdle = { event: 'RETURN_TO_IDLE' } as const;

test.each<[string, Case, Partial<OwnedAircraftRow>]>([
  [
    'a return to the hub can be reserved during the flight',
    { stored: onMission, isFlying: true, intent: { event: 'RESERVE_HUB_MOVE' } },
    { hub_move_reserved: 1 },
  ],
  [
    'a reserved return to the hub can be cancelled after the landing',
    { stored: atLanding, intent: { event: 'CANCEL_HUB_MOVE_RESERVE' } },
    { hub_move_reserved: 0 },
  ],
  [
    'a take-off can be cancelled during its countdown',
    { stored: takingOff, intent: goIdle },
    { ai_status: 'IDLE', dispatch_countdown_until: null },
  ],
])("the player's decision about an aircraft is stored: %s", (_, wish, expected) => {
  const { code, after } = decide(wish);
  expect([code, after]).toEqual([null, expect.objectContaining(expected)]);
});

const approve = { event: 'USER_APPROVE_DISPATCH' } as const;
test.each<[string, Case]>([
  ['LOCAL_PROJECTION_PENDING', { services: { hasProjectionFailure: () => true }, intent: approve }],
  ['LOCAL_AIRCRAFT_INTENT_NOT_ALLOWED', { intent: { event: 'AI_MISSION_COMPLETED' } }],
  ['LOCAL_AIRCRAFT_NOT_FOUND', { intent: { ...approve, id: 2 } }],
  ['LOCAL_AIRCRAFT_OPERATION_ACTIVE', { stored: { transit_to_icao: 'RKPC' }, intent: approve }],
  ['LOCAL_AIRCRAFT_OPERATION_ACTIVE', { stored: onMission, intent: { event: 'RESERVE_HUB_MOVE' } }],
  ['LOCAL_AIRCRAFT_INTENT_STALE', { intent: { ...approve, expectedCountdown: countdown } }],
  ['LOCAL_AIRCRAFT_LIFE_REMAINS', { stored: { remaining_life_hours: 0.5 }, intent: { event: 'LIFE_DEPLETED' } }],
  ['CREW_SYNC_PENDING', { services: pending(V1_MUTATIONS.employeeAssign, 'assign:p'), intent: approve }],
  ['AI_DISPATCH_PENDING', { stored: takingOff, intent: { event: 'FORCE_AWAITING_APPROVAL' } }],
  ['AI_DISPATCH_PENDING', { stored: takingOff, services: pending(V1_MUTATIONS.aiMissionStart, 'ai-start:a:{}'), intent: goIdle }],
  [
    'HUB_RETURN_PENDING',
    {
      stored: atLanding,
      services: { authorityStatus: () => ({ phase: 'OFFLINE' }) },
      intent: { event: 'CANCEL_HUB_MOVE_RESERVE' },
    },
  ],
  [
    'HUB_RETURN_PENDING',
    {
      stored: atLanding,
      services: pending(V1_MUTATIONS.relocateAircraft, 'relocate:a:RKSI:HUB_MOVE'),
      intent: { event: 'CANCEL_HUB_MOVE_RESERVE' },
    },
  ],
])("if the player's decision about an aircraft is refused with %s, the aircraft doesn't change (case %#)", (code, wish) => {
  const { after, ...refused } = decide(wish);
  expect(refused.code).toBe(code);
  expect(after).toMatchObject({ ai_status: 'AWAITING_APPROVAL', ...wish.stored });
});
