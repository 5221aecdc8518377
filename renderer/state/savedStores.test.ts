/** Tests the stores with a real save: a newly loaded page must begin with what the earlier page has written. */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PageApis } from '../../bridge/pageApis.ts';
import { publishPageApis } from '../../bridge/publishPageApis.ts';
import { createSimulatedComputer, createSimulatedDesktop } from '../../desktop/simulated/simulatedDesktop.ts';
import { startProgram } from '../../main/shell/startProgram.ts';
import { initialMissionProgressJson } from './missionProgress.ts';

let machine: ReturnType<typeof createSimulatedComputer>;
beforeEach(() => {
  machine = createSimulatedComputer();
  const bundle = path.join(machine.folders.application, 'dist', 'main');
  mkdirSync(bundle, { recursive: true });
  writeFileSync(path.join(bundle, 'bridge.js'), '');
});
afterEach(() => machine.remove());

const startGame = async () => {
  const desktop = createSimulatedDesktop({ machine });
  await startProgram(desktop, {
    args: [],
    env: {},
    runStep: ({ name, run }) => (name.includes('simulator') ? undefined : run()),
  });
  const [window] = desktop.windows;
  if (!window) throw new Error('NO_WINDOW');
  const loadPage = async () => {
    const page = Object.assign(new EventTarget(), {}) as EventTarget & PageApis;
    publishPageApis(page, window.page);
    vi.resetModules();
    vi.stubGlobal('window', page);
    vi.stubGlobal('localStorage', { getItem: () => null, removeItem: () => undefined });
    return {
      page: page as EventTarget & Required<PageApis>,
      player: (await import('./playerStore.ts')).usePlayerStore,
      staff: (await import('./staffStore.ts')).useStaffStore,
      mission: (await import('./missionStore.ts')).useMissionStore,
      ...(await import('./movementProjection.ts')),
      ...(await import('./playerAircraftAndCrewMissions.ts')),
    };
  };
  const close = async () => {
    window.closeByPlayer();
    await vi.waitFor(() => expect(desktop.exitCodes).toEqual([0]));
  };
  return { loadPage, close };
};

test("the player's changes are still there after a reload of the page and after a restart of the program", async () => {
  const first = await startGame();
  const { page } = await first.loadPage();
  expect(page.gameStateAPI.newGame({ hubIcao: 'RJTT' })).toEqual({ ok: true });

  const { player, staff, mission, ...loaded } = await first.loadPage();
  loaded.page.appAPI.onMissionCheckpointRequested(async () => undefined);
  expect(player.getState()).toMatchObject({ hubIcaos: ['RJTT'], currentAirportIcao: 'RJTT', tutorialStep: 0 });
  const [employee] = staff.getState().employees;
  const fleet = player.getState().aircraft;
  expect(employee?.isSample).toBeUndefined();
  player.getState().setTutorialStep(4);
  player.getState().setSimbriefId('77');
  player.getState().addCheckRidePaidRating(2);
  staff.getState().grantLoyalty(employee?.hired_id ?? 0, -20);
  expect(mission.getState().activeMission).toBeNull();
  // Stores an accepted mission in the way in which the main process does.
  const db = new Sqlite(path.join(machine.folders.userData, 'save', 'game_state.db'));
  db.prepare('UPDATE user_status SET active_mission_json = ?, active_mission_phase = ?, active_mission_progress_json = ?').run(
    JSON.stringify({ id: 'm', departure: 'RJTT', arrival: 'RJAA' }),
    'AT_DEPARTURE',
    initialMissionProgressJson(Date.now() - 600_000),
  );
  db.close();
  loaded.refreshMovementProjection();
  expect(await loaded.persistUserAircraft(1)).toBe(true);
  expect(await loaded.persistUserAircraft(-1)).toBe(false);
  const left = {
    player: { tutorialStep: 4, simbriefId: '77', checkRidePaidRatings: [2], assignedAircraftId: 1 },
    employee: { ...employee, loyalty: (employee?.loyalty ?? 0) - 20 },
    mission: { activeMission: { id: 'm' }, phase: 'AT_DEPARTURE', startupRestorePending: true },
  };
  // The projection has replaced staff and fleet in the stores. Its values must be the same as those in the save.
  expect(staff.getState().employees).toEqual([left.employee]);
  expect(player.getState().aircraft).toEqual(fleet);
  const expectLeft = async (again: Awaited<ReturnType<typeof first.loadPage>>) => {
    expect(again.player.getState()).toMatchObject(left.player);
    expect(again.staff.getState().employees[0]).toEqual(left.employee);
    expect(again.mission.getState()).toMatchObject(left.mission);
  };
  await expectLeft(await first.loadPage());
  await first.close();
  const second = await startGame();
  await expectLeft(await second.loadPage());
  await second.close();
});
