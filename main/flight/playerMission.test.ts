import { beforeEach, expect, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';

const discardEndedCheckRideAcceptances = vi.fn();
const maintenanceWritesFrozen = vi.fn(() => false);
let page: ReturnType<typeof createSaveWithSimulatedPage>;

const flying = { phase: 'IN_FLIGHT', mission: true, progress: true };
const nothing = { phase: 'IDLE', mission: false, progress: false };
const readMission = () => {
  const [row] = page.gameState.prepare('SELECT * FROM user_status').all() as Record<string, unknown>[];
  return {
    phase: row?.active_mission_phase,
    mission: row?.active_mission_json !== null,
    progress: row?.active_mission_progress_json !== null,
    checkRide: row?.check_ride_status !== null,
  };
};

beforeEach(() => {
  discardEndedCheckRideAcceptances.mockReset();
  page = createSaveWithSimulatedPage({ discardEndedCheckRideAcceptances, maintenanceWritesFrozen });
  page.gameState.exec(
    `INSERT INTO user_status (id, active_mission_phase, active_mission_progress_json) VALUES (1, 'IN_FLIGHT', '{}')`,
  );
});

test.each([
  ['mission and status are cleared when both have the token', 'ride', true, 'ride', true, { ...nothing, checkRide: false }],
  ['only the status is cleared when the mission is no check ride', 'ride', false, 'ride', true, { ...flying, checkRide: false }],
  ['only the mission is cleared when the status has another token', 'other', true, 'ride', true, { ...nothing, checkRide: true }],
  ['an unknown token clears nothing', 'other', true, 'another', false, { ...flying, checkRide: true }],
  ['an empty token clears nothing', '', true, '', false, { ...flying, checkRide: true }],
  ["a token that isn't a string clears nothing", 'ride', true, null, false, { ...flying, checkRide: true }],
])(
  'when a check ride ends, only the mission and the check ride status that belong to it are cleared: %s',
  async (_name, statusToken, isCheckRide, token, hasEnded, left) => {
    const mission = JSON.stringify({ isCheckRide, token: 'ride' });
    page.gameState.prepare('UPDATE user_status SET active_mission_json = ?').run(mission);
    page.request('gamestate:start-check-ride', { status: 'ACTIVE', mission: { offerToken: statusToken } });
    expect(await page.request('gamestate:complete-check-ride', token)).toBe(hasEnded);
    expect(readMission()).toEqual(left);
    expect(discardEndedCheckRideAcceptances).toHaveBeenCalledTimes(hasEnded ? 1 : 0);
  },
);

test("the active mission can't be cleared while it is paid early because of a server shutdown", async () => {
  page.gameState.exec(`UPDATE user_status SET active_mission_json = '{"selectedAircraftId":1}'`);
  maintenanceWritesFrozen.mockReturnValueOnce(true);
  expect(await page.request('gamestate:clear-active-mission')).toBe(false);
  expect(readMission()).toMatchObject(flying);
  expect(await page.request('gamestate:clear-active-mission')).toBe(true);
  expect(readMission()).toMatchObject(nothing);
});

test("giving up an old mission doesn't clear the mission that the player has accepted since", async () => {
  page.gameState.exec(`UPDATE user_status SET active_mission_json = '{"id":"next"}'`);
  expect(await page.request('gamestate:clear-active-mission', 'ended')).toBe(true);
  expect(readMission()).toMatchObject(flying);
  expect(await page.request('gamestate:clear-active-mission', 'next')).toBe(true);
  expect(readMission()).toMatchObject(nothing);
});
