import { expect, test, vi } from 'vitest';
import type { MaintenanceSettlementResult, MaintenanceState } from '../../bridge/serverShutdownAndFlightPay.ts';
import { createManualClock } from '../testClock.ts';
import { createMaintenanceController } from './reactionToServerShutdown.ts';
import { parseMaintenanceNotice } from './shutdownNotice.ts';

const MINUTE = 60_000;
/** The server's clock is years ahead of the clock of this computer. */
const serverTime = Date.UTC(2031, 4, 1);
const inMinutes = (minutes: number) => new Date(serverTime + minutes * MINUTE).toISOString();
const notice = (revision: number, minutes: number | null, changes = {}) => ({
  revision,
  enabled: minutes !== null,
  message: 'Soon',
  server_time: inMinutes(0),
  shutdown_at: minutes === null ? null : inMinutes(minutes),
  ...changes,
});
const result = (kind: MaintenanceSettlementResult['kind'], cash = 0): MaintenanceSettlementResult => ({
  kind,
  cash,
  xp: 0,
  progressRatio: null,
});

const createController = () => {
  const clock = createManualClock();
  const states: MaintenanceState[] = [];
  /** One entry for each settlement that has begun. */
  const settlements: { readonly late: boolean; end(outcome: MaintenanceSettlementResult | Error): void }[] = [];
  const requestQuit = vi.fn();
  const controller = createMaintenanceController({
    clock,
    requestQuit,
    changed: (state) => void states.push(state),
    settle: (_, late) =>
      new Promise((resolve, reject) => {
        settlements.push({ late, end: (outcome) => (outcome instanceof Error ? reject(outcome) : resolve(outcome)) });
      }),
  });
  const end = async (outcome: MaintenanceSettlementResult | Error) => {
    settlements.at(-1)?.end(outcome);
    await clock.advance(0);
  };
  const phase = () => controller.getState().phase;
  return { ...controller, clock, states, settlements, requestQuit, end, phase };
};

test.each([
  ['an end before the beginning', notice(1, 5, { expected_end_at: inMinutes(4) }), { expected_end_at: null }],
  ['2000 emoji', notice(1, 5, { message: '🛫'.repeat(2000) }), { enabled: true }],
  ['2001 emoji', notice(1, 5, { message: '🛫'.repeat(2001) }), null],
  ['a withdrawal with a time', notice(1, null, { shutdown_at: inMinutes(5) }), null],
  ['no time', notice(1, 5, { shutdown_at: 'soon' }), null],
  ['a broken revision', notice(1.5, 5), null],
  ['a list in place of its fields', [], null],
])(
  'a shutdown notice with an invalid field is refused, unless only its expected end is invalid (a notice with %s)',
  (_, raw, expected) => {
    const parsed = parseMaintenanceNotice(raw);
    if (expected) expect(parsed).toMatchObject(expected);
    else expect(parsed).toBeNull();
  },
);

test('the player is told 30 minutes before a shutdown, and the flight is settled 5 minutes before it', async () => {
  const { receive, clock, phase, settlements, end, requestQuit } = createController();
  expect(receive(notice(3, 60))).toBe(true);
  expect(receive(notice(3, 90))).toBe(false);
  await clock.advance(30 * MINUTE - 1);
  expect(phase()).toBe('scheduled');
  await clock.advance(1);
  expect(phase()).toBe('announcing');
  await clock.advance(25 * MINUTE);
  expect([phase(), settlements.length, settlements[0]?.late]).toEqual(['settling', 1, false]);
  await end(result('mission', 700));
  expect(phase()).toBe('complete');
  await clock.advance(4999);
  expect(requestQuit).not.toHaveBeenCalled();
  await clock.advance(1);
  expect([phase(), requestQuit.mock.calls.length, receive(notice(4, null))]).toEqual(['closing', 1, false]);
});

test("if a shutdown is months away, its countdown doesn't begin too early", async () => {
  const { receive, clock, phase } = createController();
  receive(notice(1, 60 * 24 * 60));
  await clock.advance(59 * 24 * 60 * MINUTE);
  expect(phase()).toBe('scheduled');
  await clock.advance(24 * 60 * MINUTE);
  expect(phase()).toBe('settling');
});

test("a player who starts the game after a shutdown has begun can't play until the shutdown is called off", () => {
  const { receive, phase, clock } = createController();
  receive(notice(1, 0));
  expect([phase(), clock.waiting]).toEqual(['blocked', []]);
  receive(notice(2, null));
  expect(phase()).toBe('scheduled');
});

test("if the player's flight can't be settled before a shutdown, the program stays open until another attempt succeeds", async () => {
  const { receive, clock, phase, end, retry, settlements, getState, requestQuit } = createController();
  receive(notice(1, 3));
  await clock.advance(0);
  await end(new Error('NETWORK_ERROR'));
  expect(getState()).toMatchObject({ phase: 'failed', error: 'NETWORK_ERROR' });
  await clock.advance(10 * MINUTE);
  const retried = retry();
  expect([phase(), settlements.map(({ late }) => late)]).toEqual(['settling', [false, false]]);
  await end(result('none'));
  await retried;
  await clock.advance(5000);
  expect(requestQuit).toHaveBeenCalledOnce();
});

test.each(['settling', 'failed', 'complete'])(
  'when a shutdown is called off in phase "%s", the program stays open',
  async (when) => {
    const { receive, clock, end, getState, requestQuit, settlements } = createController();
    receive(notice(1, 3));
    await clock.advance(0);
    if (when === 'failed') await end(new Error('NETWORK_ERROR'));
    if (when === 'complete') await end(result('mission', 5));
    receive(notice(2, null));
    if (when !== 'complete') await end(result('mission', 5));
    await clock.advance(MINUTE);
    expect(getState()).toMatchObject({ phase: 'complete', cancelled: true, result: { cash: 5 } });
    expect([settlements.length, requestQuit.mock.calls.length]).toEqual([when === 'failed' ? 2 : 1, 0]);
  },
);

test('if another shutdown is announced while a flight is being settled, a second settlement follows the first', async () => {
  const { receive, clock, end, phase, settlements, getState } = createController();
  receive(notice(1, 3));
  await clock.advance(0);
  // This shutdown is so near that its settlement is due while the first settlement is still under way.
  receive(notice(2, 4));
  await clock.advance(MINUTE);
  expect([phase(), settlements.length]).toEqual(['announcing', 1]);
  await end(result('mission', 9));
  // The page has to learn that its flight is over.
  expect(getState().result).toMatchObject({ cash: 9 });
  await clock.advance(0);
  expect([phase(), settlements.length]).toEqual(['settling', 2]);
});
