import { beforeEach, expect, test, vi } from 'vitest';
import { createPlayedSave } from '../shell/testPlayedSave.ts';

const discardEndedCheckRideAcceptances = vi.fn();
const maintenanceWritesFrozen = vi.fn(() => false);
let page: ReturnType<typeof createPlayedSave>;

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
  page = createPlayedSave({ discardEndedCheckRideAcceptances, maintenanceWritesFrozen });
  page.gameState.exec(
    `INSERT INTO user_status (id, active_mission_phase, active_mission_progress_json) VALUES (1, 'IN_FLIGHT', '{}')`,
  );
});

test.each([
  ['of both', 'ride', true, 'ride', true, { ...nothing, checkRide: false }],
  ['of the status alone', 'ride', false, 'ride', true, { ...flying, checkRide: false }],
  ['of a ride before', 'other', true, 'ride', true, { ...nothing, checkRide: true }],
  ['of nothing', 'other', true, 'another', false, { ...flying, checkRide: true }],
  ['that is empty', '', true, '', false, { ...flying, checkRide: true }],
  ['that is no text', 'ride', true, null, false, { ...flying, checkRide: true }],
])('a check ride ends by its token: %s', async (_name, statusToken, isCheckRide, token, hasEnded, left) => {
  const mission = JSON.stringify({ isCheckRide, token: 'ride' });
  page.gameState.prepare('UPDATE user_status SET active_mission_json = ?').run(mission);
  page.request('gamestate:start-check-ride', { status: 'ACTIVE', mission: { offerToken: statusToken } });
  expect(await page.request('gamestate:complete-check-ride', token)).toBe(hasEnded);
  expect(readMission()).toEqual(left);
  expect(discardEndedCheckRideAcceptances).toHaveBeenCalledTimes(hasEnded ? 1 : 0);
});

test('the mission is cleared whoever is in its crew, but not while the server settles it', async () => {
  page.gameState.exec(`UPDATE user_status SET active_mission_json = '{"selectedAircraftId":1}'`);
  maintenanceWritesFrozen.mockReturnValueOnce(true);
  expect(await page.request('gamestate:clear-active-mission')).toBe(false);
  expect(readMission()).toMatchObject(flying);
  expect(await page.request('gamestate:clear-active-mission')).toBe(true);
  expect(readMission()).toMatchObject(nothing);
});

test('a mission that was given up takes no other one with it, however late its turn comes', async () => {
  page.gameState.exec(`UPDATE user_status SET active_mission_json = '{"id":"next"}'`);
  expect(await page.request('gamestate:clear-active-mission', 'ended')).toBe(true);
  expect(readMission()).toMatchObject(flying);
  expect(await page.request('gamestate:clear-active-mission', 'next')).toBe(true);
  expect(readMission()).toMatchObject(nothing);
});
