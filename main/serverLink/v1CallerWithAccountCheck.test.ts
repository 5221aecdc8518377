import { beforeEach, expect, test, vi } from 'vitest';
import type { CrewSnapshot } from '../../rules/records/mission.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import type { MutationOptions, V1Caller } from './v1Caller.ts';
import { createV1CallerWithAccountCheck } from './v1CallerWithAccountCheck.ts';

const success: V1Result = { ok: true, data: { instance_id: 'x' }, replayed: false };
const refused: V1Result = { ok: false, status: 400, code: 'CONFLICT', retryable: false };
const lost: V1Result = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };

const crewSnapshot: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: false,
  aircraftLocalId: 1,
  aircraftInstanceId: 'aircraft-1',
  captainHiredId: 7,
  copilotHiredId: null,
  captainInstanceId: 'pilot-7',
  copilotInstanceId: null,
};
const mission = { id: 'm1', token: 'offer', selectedAircraftId: 1, captainHiredId: 7, crewSnapshot };

let answer: () => V1Result | Promise<V1Result> = () => success;
beforeEach(() => {
  answer = () => success;
});

/**
 * Creates an account caller and a save. In the save, the player has accepted a mission with aircraft 1 and pilot 7. Pilot 8 and
 * aircraft 2 are free, and aircraft 3 is about to take off.
 */
const createCaller = () => {
  const played = createSaveWithSimulatedPage();
  played.gameState.exec(`
    INSERT INTO user_status (id, active_mission_json, active_mission_phase) VALUES (1, '${JSON.stringify(mission)}', 'IDLE');
    INSERT INTO owned_aircraft (id, aircraft_id, name, size, status, ai_status, dispatch_countdown_until, server_instance_id) VALUES
      (1, 'SP002', 'Skyhawk', 'small', '대기중', 'IDLE', NULL, 'aircraft-1'),
      (2, 'SP002', 'Skyhawk', 'small', '대기중', 'IDLE', NULL, 'aircraft-2'),
      (3, 'SP002', 'Skyhawk', 'small', '대기중', 'IDLE', '2024-01-01', 'aircraft-3');
    INSERT INTO hired_employees (hired_id, employee_id, role, status, current_rating, assigned_aircraft_id,
      server_instance_id) VALUES
      (7, 'PLT001', 'PILOT', 'ASSIGNED', 'Single', 1, 'pilot-7'), (8, 'PLT002', 'PILOT', 'UNASSIGNED', 'Single', NULL, 'pilot-8');
  `);
  const ownership = { ownsCanonicalSave: vi.fn(() => true) };
  const observeV1Outcome = vi.fn();
  const restoreMissionCrew = vi.fn();
  const sent: string[] = [];
  const ask = async (name: string, _body?: unknown, _fingerprint?: string, options?: MutationOptions) => {
    const refusal = options?.preflight?.();
    if (refusal) return refusal;
    sent.push(name);
    return answer();
  };
  const rawV1Caller = { get: ask, query: ask, mutate: ask, claimCompetitiveContract: ask } as unknown as V1Caller;
  const caller = createV1CallerWithAccountCheck({
    rawV1Caller,
    ownership,
    observeV1Outcome,
    restoreMissionCrew,
    ...played,
    getGameStateDb: () => played.gameState,
  });
  return {
    ...played,
    ...caller,
    ...caller.v1Caller,
    ownership,
    observeV1Outcome,
    restoreMissionCrew,
    sent,
    fire: (pilot: string) => caller.v1Caller.mutate('employeeFire', { instance_id: pilot }, `fire:${pilot}`),
    crewState: () => {
      const [row] = played.read('SELECT active_mission_json AS json FROM user_status') as [{ json: string }];
      return JSON.parse(row.json).crewSnapshot.state;
    },
  };
};

test('while the save belongs to another account, calls that change the company are refused, but calls that only read are allowed', async () => {
  const { ownership, get, query, mutate, claimCompetitiveContract, sent, observeV1Outcome } = createCaller();
  ownership.ownsCanonicalSave.mockReturnValue(false);
  const unconfirmed = { ok: false, status: 0, code: 'ACCOUNT_ID_UNCONFIRMED', retryable: true };
  expect(await mutate('loanBorrow', { amount: 1 }, 'borrow:1')).toEqual(unconfirmed);
  expect(await query('aiMissionResume', {})).toEqual(unconfirmed);
  expect(await claimCompetitiveContract('c', { aircraft_instance_id: 'a' }, 'claim')).toEqual(unconfirmed);
  expect(observeV1Outcome).not.toHaveBeenCalled();
  expect(await get('statePing')).toBe(success);
  expect(sent).toEqual(['statePing']);
  expect(observeV1Outcome).toHaveBeenCalledWith(success, { method: 'GET', path: '/v1/state/ping' });
});

test('a call that would change the crew of the accepted mission is refused before it is sent', async () => {
  const { fire, mutate, sent, crewState } = createCaller();
  const locked = { ok: false, status: 0, code: 'CREW_LOCKED', retryable: false };
  expect(await fire('pilot-7')).toEqual(locked);
  expect(await mutate('sellAircraft', { instance_id: 'aircraft-1' }, 'sell')).toEqual(locked);
  const entries = [{ aircraft_instance_id: 'aircraft-2', captain_instance_id: 'pilot-8', copilot_instance_id: 'pilot-7' }];
  expect(await mutate('employeeAssignBatch', { entries }, 'batch')).toEqual(locked);
  expect(crewState()).toBe('CONFIRMED');
  expect(sent).toEqual([]);
});

test('a leased aircraft that is about to take off can still start its mission, but can no longer be returned', async () => {
  const { mutate, sent, crewState } = createCaller();
  const body = { aircraft_instance_id: 'aircraft-3', candidate: {} as never };
  expect(await mutate('aiMissionStart', body, 'ai-start')).toBe(success);
  expect(crewState()).toBe('CONFIRMED');
  expect(await mutate('returnLeasedAircraft', { instance_id: 'aircraft-3' }, 'return')).toMatchObject({ code: 'CREW_LOCKED' });
  expect(sent).toEqual(['aiMissionStart']);
});

test.each([
  ['was made', success, 0],
  ['was refused for good', refused, 1],
  ['got no answer', lost, 0],
])(
  "after a crew change, the mission's crew is read from the save again only if the change was refused (the change %s)",
  async (_, result, restored) => {
    const { fire, crewState, restoreMissionCrew, crewRosterRequestsInFlight } = createCaller();
    answer = () => {
      expect([crewState(), crewRosterRequestsInFlight()]).toEqual(['SYNC_REQUIRED', 1]);
      return result;
    };
    expect(await fire('pilot-8')).toBe(result);
    expect(restoreMissionCrew).toHaveBeenCalledTimes(restored);
    expect(crewRosterRequestsInFlight()).toBe(0);
  },
);

test("a crew change that fails inside the program doesn't block the next crew change", async () => {
  const { fire, crewRosterRequestsInFlight } = createCaller();
  answer = () => Promise.reject(new Error('PENDING_UUID_MISMATCH'));
  const failure = { ok: false, status: 0, code: 'CREW_LOCAL_SAVE_FAILED', message: 'PENDING_UUID_MISMATCH', retryable: true };
  expect(await fire('pilot-8')).toEqual(failure);
  answer = () => success;
  expect(await fire('pilot-8')).toBe(success);
  expect(crewRosterRequestsInFlight()).toBe(0);
});

test("a crew change waits until earlier crew changes have ended, but other calls to the server don't wait", async () => {
  const { fire, mutate, missionCrewCoordinator, sent } = createCaller();
  let end = (): void => undefined;
  const work = missionCrewCoordinator.run(() => new Promise<void>((resolve) => (end = resolve)));
  const fired = fire('pilot-8');
  await mutate('loanBorrow', { amount: 1 }, 'borrow:1');
  expect(sent).toEqual(['loanBorrow']);
  end();
  await Promise.all([work, fired]);
  expect(sent).toEqual(['loanBorrow', 'employeeFire']);
});
