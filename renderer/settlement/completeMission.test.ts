import { expect, test, vi } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

type Row = LoadSyncSnapshot['employees'][number];
const employee = (hired_id: number, role: Row['role'], columns: Partial<Row> = {}) =>
  castPartialObject<Row>({
    hired_id,
    role,
    name: `N${hired_id}`,
    grade: 'C',
    status: 'ASSIGNED',
    assigned_aircraft_id: null,
    skills: '[]',
    ...columns,
  });
const flown = { copilotHiredId: 1, flightHours: 1.5, depCat: 'IFR', arrCat: 'LIFR' } as const;
const mission = castPartialObject<ActiveMission>({ id: 'm', departure: 'RKSI', arrival: 'RJTT', missionType: 'PAX' });

const land = async (columns: Partial<ActiveMission> = {}) => {
  const user = castPartialObject<UserStatusRow>({
    level: 10,
    xp: 0,
    active_mission_phase: 'APPROACHING_ARRIVAL',
    active_mission_json: JSON.stringify({ ...mission, ...columns }),
    ...(columns.isCheckRide && { check_ride_status: '{"status":"ACTIVE","mission":{"offerToken":"t"}}' }),
  });
  const employees = [
    employee(1, 'PILOT'),
    employee(2, 'PILOT', { status: 'UNASSIGNED' }),
    employee(3, 'MECHANIC', { current_level: 4, current_xp: 290 }),
    employee(4, 'HR'),
    employee(5, 'DISPATCHER'),
  ];
  const projection = { epoch: 'A', sequence: 1, aircraft: [], employees, aiMissions: [] };
  const page = await loadPage({ user, employees }, { getMovementProjection: () => projection });
  const { completeMission } = await import('./completeMission.ts');
  return { ...page, completeMission };
};

test("if a flight isn't settled by the server, the page itself adds the experience that the player and the staff gain", async () => {
  const { completeMission, usePlayerStore, useStaffStore, useMissionStore, takeCalls, events } = await land();
  completeMission(100, flown, { userXpFromServer: false, missionXpBeforeH04: 90 });
  const staff = useStaffStore.getState().employees.map(({ current_level, current_xp }) => [current_level, current_xp]);
  // The copilot gets 70 % of the player's 100 points of experience. All others get a tenth of the mission's 90 points. For their
  // own work, the mechanic also gets 8 points, HR 5 and the dispatcher 7.
  expect(staff).toEqual([
    [1, 70],
    [1, 9],
    [5, 290 + 9 + 8 - 292],
    [1, 14],
    [1, 16],
  ]);
  // The player also gets a tenth of the points that the employees gain by their own work: 1 from each on the ground, 4 from the
  // copilot.
  expect(usePlayerStore.getState().xp).toBe(100 + 1 + 1 + 1 + 4);
  expect(useStaffStore.getState().employees[0]).toMatchObject({ total_flight_hours: 1.5, mission_count: 1 });
  expect(useMissionStore.getState()).toMatchObject({ activeMission: { id: 'm' }, phase: 'COMPLETED' });
  const calls = takeCalls();
  expect(calls.map(([member]) => member)).toEqual(['upsertEmployee', 'clearActiveMission', 'recordFlight', 'add']);
  expect(calls.at(-1)?.[1]).toMatchObject({ from_name: 'N4', subject: expect.stringContaining('N3') });
  expect(events).toEqual(['wl:mission-completed', 'wl:email-added']);
});

test('after a check ride, the page leaves the mission in the save, because the main process removes it', async () => {
  const { completeMission, usePlayerStore, takeCalls } = await land({ isCheckRide: true, token: 't' });
  completeMission(100, { ...flown, copilotHiredId: null }, { userXpFromServer: true, missionXpBeforeH04: 90 });
  expect(usePlayerStore.getState()).toMatchObject({ xp: 0, aiActiveMissionsLoaded: true });
  expect(takeCalls().map(([member]) => member)).toEqual(['getMovementProjection', 'recordFlight']);
});

test('a few seconds after a flight, the save is copied to the cloud', async () => {
  vi.useFakeTimers();
  const { completeMission, takeCalls } = await land();
  completeMission(100, flown, { userXpFromServer: true, missionXpBeforeH04: 90 });
  takeCalls();
  await vi.advanceTimersByTimeAsync(5000);
  expect(takeCalls()).toEqual([['triggerUpload']]);
  vi.useRealTimers();
});
