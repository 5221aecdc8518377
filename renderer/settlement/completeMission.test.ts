import { expect, test } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { loadPage, partly } from '../state/testPage.ts';

type Row = LoadSyncSnapshot['employees'][number];
const employee = (hired_id: number, role: Row['role'], columns: Partial<Row> = {}) =>
  partly<Row>({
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
const mission = partly<ActiveMission>({ id: 'm', departure: 'RKSI', arrival: 'RJTT', missionType: 'PAX' });

const land = async (columns: Partial<ActiveMission> = {}) => {
  const user = partly<UserStatusRow>({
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

test('without the server everybody gains a share, and HR tells who has risen', async () => {
  const { completeMission, usePlayerStore, useStaffStore, useMissionStore, takeCalls, events } = await land();
  completeMission(100, flown, { userXpFromServer: false, missionXpBeforeH04: 90 });
  const staff = useStaffStore.getState().employees.map(({ current_level, current_xp }) => [current_level, current_xp]);
  // A tenth of 90 for all; 8, 5 and 7 for the work of the mechanic, of HR and of the dispatcher; 70 for the copilot.
  expect(staff).toEqual([
    [1, 70],
    [1, 9],
    [5, 290 + 9 + 8 - 292],
    [1, 14],
    [1, 16],
  ]);
  // A tenth of each one's own work, and of the copilot's 42.
  expect(usePlayerStore.getState().xp).toBe(100 + 1 + 1 + 1 + 4);
  expect(useStaffStore.getState().employees[0]).toMatchObject({ total_flight_hours: 1.5, mission_count: 1 });
  expect(useMissionStore.getState()).toMatchObject({ activeMission: { id: 'm' }, phase: 'COMPLETED' });
  const calls = takeCalls();
  expect(calls.map(([member]) => member)).toEqual(['upsertEmployee', 'clearActiveMission', 'recordFlight', 'add']);
  expect(calls.at(-1)?.[1]).toMatchObject({ from_name: 'N4', subject: expect.stringContaining('N3') });
  expect(events).toEqual(['wl:mission-completed', 'wl:email-added']);
});

test('what the server has settled is not reckoned again, and a check ride ends in the main process', async () => {
  const { completeMission, usePlayerStore, takeCalls } = await land({ isCheckRide: true, token: 't' });
  completeMission(100, { ...flown, copilotHiredId: null }, { userXpFromServer: true, missionXpBeforeH04: 90 });
  expect(usePlayerStore.getState()).toMatchObject({ xp: 0, aiActiveMissionsLoaded: true });
  expect(takeCalls().map(([member]) => member)).toEqual(['getMovementProjection', 'recordFlight']);
});
