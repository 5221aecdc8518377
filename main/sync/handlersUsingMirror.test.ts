/*
 * Calls the page's handlers on a test save that is linked to a test server, and checks both the
 * replies and the rows in the save. The cases centre on what happens around a request: refusals,
 * lost answers, and a company that changes while an answer is awaited. Each test opens its own
 * company, while the server is shared and its switches are calmed after each test. Lost answers
 * are produced on purpose, by `loseAnswers` or by `switches.drop`.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { addCaptainToAircraft } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { openTestCompany } from './testSaveWithServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.calm({}));

const createCompany = (prepare?: (turn: EndpointContext) => void) => openTestCompany(gameServer, prepare);

describe("the player can change their own name and the company's name", () => {
  // The cast lets a target such as 'hub' pass the type check, so that the refusal at run time can
  // be tested.
  const rename = (target: string, name: string) => ({ target, name }) as { target: 'nickname'; name: string };

  // The border for nicknames lies between 25 and 26 emoji. Each is a surrogate pair in JavaScript,
  // so `length` gives 50 and 52 and not the number a player sees. A nickname needs more than one
  // letter, a company name doesn't.
  test.each([
    ['25 emoji are accepted', rename('nickname', '🛩'.repeat(25)), null],
    ['26 emoji are refused', rename('nickname', '🛩'.repeat(26)), 'INVALID_REQUEST'],
    ['one letter is refused', rename('nickname', 'A'), 'INVALID_REQUEST'],
    ['one letter is accepted for a company', rename('company_name', 'A'), null],
    ['blanks are refused', rename('company_name', '  '), 'INVALID_REQUEST'],
    ['a name for the hub is refused', rename('hub', 'Home'), 'INVALID_REQUEST'],
  ])('new names are checked: %s', async (_, wish, code) => {
    const { handlers, read } = await createCompany();
    const result = await handlers['v1:account-rename'](wish);
    expect(result.ok ? null : result.code).toBe(code);
    // A refused name has no row to look up; the rest applies to accepted names.
    if (code) return;
    expect(Object.values((read('SELECT player_name, company_name FROM user_status') as [object])[0])).toContain(wish.name);
  });

  test("a new name is refused while the server hasn't answered an earlier name change", async () => {
    const { handlers } = await createCompany();
    // A function, because the same wish is sent twice: once with its answer lost, and once more
    // afterwards.
    const first = () => handlers['v1:account-rename'](rename('nickname', 'Ada'));
    await gameServer.loseAnswers(V1_MUTATIONS.accountRename, async () => {
      expect(await first()).toMatchObject({ code: 'NETWORK_ERROR' });
      expect(await handlers['v1:account-rename'](rename('nickname', 'Ben'))).toMatchObject({ code: 'NAME_CHANGE_PENDING' });
    });
    // The server had already made the change when its answer got lost. Repeating the wish
    // therefore brings back the earlier result, marked as replayed, and clears the way for other
    // names.
    expect(await first()).toMatchObject({ ok: true, replayed: true });
  });
});

/** Hires a captain for the first aircraft. */
const hirePilot = (turn: EndpointContext) => void addCaptainToAircraft(turn);
/**
 * Reads the save anew on each call, so a seat can be checked before and after a change. It needs a
 * pilot on the staff.
 */
const findPilot = (read: (sql: string) => unknown) =>
  (
    read("SELECT hired_id, pilot_slot FROM hired_employees WHERE role = 'PILOT'") as [{ hired_id: number; pilot_slot: string }]
  )[0];

test('when a crew change is refused, the error names the aircraft by its id in the save, not by its id on the server', async () => {
  const { handlers, read } = await createCompany(hirePilot);
  const { hired_id: pilot } = findPilot(read);
  const assign = (aircraftLocalId: number, captainHiredId: number | null, copilotHiredId: number | null) =>
    handlers['v1:employee-assign-batch']([{ aircraftLocalId, captainHiredId, copilotHiredId }]);
  expect(await assign(1, null, pilot)).toMatchObject({ ok: true });
  expect(findPilot(read).pilot_slot).toBe('COPILOT');
  // One pilot can't fill both seats, so the server refuses. The message carries JSON whose
  // failures name aircraft 1, the local id that was passed in.
  const refused = await assign(1, pilot, pilot);
  const failures = expect.arrayContaining([{ aircraftLocalId: 1, code: 'CREW_INVALID', detail: null }]);
  expect(refused.ok ? null : JSON.parse(refused.message ?? '')).toEqual({ failures });
  // Ids 9 and 99 have no counterpart in this save, and each gets the code for its own kind.
  expect(await assign(9, null, pilot)).toMatchObject({ code: 'AIRCRAFT_NOT_MIGRATED' });
  expect(await handlers['v1:employee-assign'](99, null, null, null)).toMatchObject({ code: 'EMPLOYEE_NOT_MIGRATED' });
});

describe('the staff can be read from the server', () => {
  test('if the answer to a crew change got lost, the staff list from the server shows whether the change was made', async () => {
    const { handlers, read, requestJournal, collectLateAnswers } = await createCompany(hirePilot);
    const { hired_id } = findPilot(read);
    const assign = () => handlers['v1:employee-assign'](hired_id, 1, 'COPILOT', null);
    expect(await gameServer.loseAnswers(V1_MUTATIONS.employeeAssign, assign)).toMatchObject({ code: 'NETWORK_ERROR' });
    // The save still shows the old seat, and the unanswered request waits in the journal.
    expect([findPilot(read).pilot_slot, requestJournal.pending().length]).toEqual(['CAPTAIN', 1]);
    // The first request for the list gets no answer, either.
    switches.drop({ path: '/v1/employees' });
    expect(await handlers['v1:employee-mirror-sync']()).toEqual({ ok: true, inserted: 0, updated: 2, removed: 0 });
    // Checked before the late answer is collected, so the new seat comes from the staff list.
    expect(findPilot(read).pilot_slot).toBe('COPILOT');
    await collectLateAnswers();
    expect(requestJournal.pending()).toEqual([]);
  });

  test('if the company changes while the staff list is being read from the server, the list is read again', async () => {
    const { handlers, raiseMovementCommitVersion, requestContext, read } = await createCompany(hirePilot);
    // Starts the request without awaiting it, so `change` runs while the answer is still
    // outstanding. Awaiting first would make the change come too late.
    const whileAsked = async (change: () => void) => {
      const answer = handlers['v1:employee-mirror-sync']();
      change();
      return answer;
    };
    // A movement in between only makes the list out of date, so a fresh reading succeeds. An
    // invalidated context, tested next, ends the call instead and must leave the rows untouched.
    expect(await whileAsked(raiseMovementCommitVersion)).toMatchObject({ ok: true });
    const before = read('SELECT * FROM hired_employees');
    expect(await whileAsked(requestContext.invalidate)).toMatchObject({ code: 'REQUEST_CONTEXT_CHANGED' });
    expect(read('SELECT * FROM hired_employees')).toEqual(before);
  });
});

test('each new projection has a higher sequence number than the last one, even if the page did not ask for the projection', async () => {
  const { handlers, v1Caller, pushToWindow } = await createCompany();
  const first = handlers['v1:movement-projection']();
  // Sent past the page's handlers, so the projection it causes is pushed without having been asked
  // for.
  const result = await v1Caller.mutate('travel', { from_icao: null, to_icao: 'RKPC', aircraft_instance_id: null }, 'travel');
  const pushed = vi.mocked(pushToWindow).mock.calls.find(([channel]) => channel === 'v1:movement-projected')?.[1];
  expect(pushed).toMatchObject({ epoch: first.epoch, sequence: first.sequence + 1, currentAirportIcao: 'RKPC' });
  expect(result).toMatchObject({ projection: pushed });
  // If the first projection had number 5, the pushed one has 6 and this one 7: reading takes a
  // number too.
  expect(await handlers['v1:movement-projection-read']()).toMatchObject({ sequence: first.sequence + 2 });
});
