import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { CockpitSeat, HiredEmployeeRow } from '../../rules/records/staff.ts';
import type { Crews } from '../../rules/staff/crewChangeDrafts.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

for (const output of ['warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue(undefined);

const pilot = (hired_id: number, assigned_aircraft_id: number | null, pilot_slot: CockpitSeat | null) =>
  castPartialObject<HiredEmployeeRow>({ hired_id, role: 'PILOT', assigned_aircraft_id, pilot_slot }) as HiredEmployeeRow & {
    skills: string;
    name_jp: string;
  };
const idle = castPartialObject<ActiveMission>({ token: 'offer', selectedAircraftId: 7 });
const crewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: true,
  aircraftLocalId: 7,
  captainHiredId: null,
  copilotHiredId: 2,
};

const openOffice = async (answers: Parameters<typeof loadPage>[1] = {}) => {
  const employees = [pilot(1, 7, 'CAPTAIN'), pilot(2, null, null)];
  const page = await loadPage(
    { employees },
    {
      employeeAssignBatch: () => Promise.resolve({ ok: true, data: {} }),
      getMovementProjection: () => ({ epoch: '', sequence: 0, aircraft: [], employees: [], aiMissions: [] }),
      ...answers,
    },
  );
  const { usePendingCrewAssignStore: store } = await import('./crewChanges.ts');
  const sent = () => page.takeCalls().filter(([member]) => member === 'employeeAssignBatch');
  return { ...page, store, sent };
};

const crews = (id: number, captainHiredId: number | null, copilotHiredId: number | null = null): Crews =>
  new Map([[id, { captainHiredId, copilotHiredId }]]);

test("the page sends the server only crews that have changed, and never assigns an employee to the player's own seat", async () => {
  const { store, sent, usePlayerStore } = await openOffice();
  const { commit } = store.getState();
  expect(await commit({ entries: crews(7, 1) })).toEqual({ ok: true });
  expect(sent()).toEqual([]);

  usePlayerStore.setState({ assignedAircraftId: 8 });
  await commit({ entries: new Map([...crews(8, 1, 2), ...crews(7, null)]) });
  expect(sent()).toEqual([
    [
      'employeeAssignBatch',
      [
        { aircraftLocalId: 7, captainHiredId: null, copilotHiredId: null },
        { aircraftLocalId: 8, captainHiredId: null, copilotHiredId: 2 },
      ],
      undefined,
    ],
  ]);
});

test("while a crew change is under way, the same change isn't sent again, and a different change is refused", async () => {
  const { store, sent } = await openOffice();
  const { commit } = store.getState();
  const wish = { entries: crews(7, 2) };
  const both = [commit(wish), commit({ entries: crews(7, 2) })];
  expect(await commit({ entries: crews(7, null) })).toEqual({ ok: false, code: 'CREW_COMMIT_IN_FLIGHT' });
  expect(await Promise.all(both)).toEqual([{ ok: true }, { ok: true }]);
  expect(sent()).toHaveLength(1);
  expect(store.getState()).toMatchObject({ inFlight: null, lastFailure: null });
});

const failures = [{ aircraftLocalId: 7, code: 'PILOT_RATING' }];
test.each<[string, string | undefined, unknown]>([
  ['names the aircraft', JSON.stringify({ failures }), failures],
  ['names the broken rule', '{"code":"INSUFFICIENT_FUNDS"}', [{ aircraftLocalId: null, code: 'INSUFFICIENT_FUNDS' }]],
  ['has only an error code', 'no', [{ aircraftLocalId: null, code: 'CONFLICT' }]],
])('the player sees the most specific reason for a refused crew change (the refusal %s)', async (_, message, told) => {
  const refusal: V1Failure = { ok: false, status: 409, code: 'CONFLICT', retryable: false, message };
  const { store } = await openOffice({ employeeAssignBatch: () => Promise.resolve(refusal) });
  expect(await store.getState().commit({ entries: crews(7, 2), playerAircraftId: 9 })).toEqual({ ok: false, code: 'CONFLICT' });
  expect(store.getState().lastFailure?.failures).toEqual(told);
});

test("a late refusal of a crew change is shown to the player, and the change isn't sent again", async () => {
  const lost: V1Failure = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true, requestId: 'request' };
  const { store } = await openOffice({ employeeAssignBatch: () => Promise.resolve(lost) });
  const wish = { entries: crews(7, null, 2) };
  await store.getState().commit(wish);
  expect(store.getState()).toMatchObject({ unanswered: wish, lastFailure: null });

  const { receiveLateSeatRefusal } = await import('./crewChanges.ts');
  receiveLateSeatRefusal('PILOT_RATING');
  const known = [{ aircraftLocalId: null, code: 'PILOT_RATING' }];
  expect(store.getState()).toMatchObject({ unanswered: null, lastFailure: { request: wish, failures: known } });
});

test("the player's own seat is stored only after the server has assigned the employees' seats", async () => {
  const { store, takeCalls } = await openOffice({ saveUser: () => Promise.resolve(false) });
  const answer = await store.getState().commit({ entries: crews(7, null), playerAircraftId: 7 });
  expect(answer).toEqual({ ok: false, code: 'LOCAL_PLAYER_ASSIGNMENT_SAVE_FAILED' });
  const asked = takeCalls().map(([member]) => member);
  expect(asked.indexOf('saveUser')).toBeGreaterThan(asked.indexOf('employeeAssignBatch'));
  expect(asked).toContain('employeeAssignBatch');
});

const departed = (mission: object) => ({
  missionCrewDeparture: () =>
    Promise.resolve({ ok: true, data: { phase: 'AT_DEPARTURE', missionJson: JSON.stringify(mission) } }),
});
const departure = { offerToken: 'offer', aircraftLocalId: 7, beforeFreeze: () => Promise.resolve(true) };

test('the crew is locked when the mission departs, and no other crew can be changed meanwhile', async () => {
  const { store, useMissionStore } = await openOffice(departed({ token: 'offer', crewSnapshot }));
  const { freezeForDeparture, commit } = store.getState();
  useMissionStore.setState({ activeMission: idle, phase: 'IDLE' });
  const freezing = freezeForDeparture(departure);
  expect(await commit({ entries: crews(8, 2) })).toEqual({ ok: false, code: 'MISSION_CREW_LOCKED' });
  expect(await freezing).toBe(true);
  expect(useMissionStore.getState()).toMatchObject({ phase: 'AT_DEPARTURE', activeMission: { crewSnapshot } });
});

test.each([
  ['is about another mission', { token: 'other', crewSnapshot }],
  ['contains a crew that can still change', { token: 'offer', crewSnapshot: { ...crewSnapshot, locked: false } }],
  ['contains no crew', { token: 'offer' }],
])("a mission doesn't depart if the main process's answer %s", async (_, mission) => {
  const { store, useMissionStore } = await openOffice(departed(mission));
  useMissionStore.setState({ activeMission: idle, phase: 'IDLE' });
  expect(await store.getState().freezeForDeparture(departure)).toBe(false);
  expect(useMissionStore.getState()).toMatchObject({ phase: 'IDLE', activeMission: idle });
  expect(store.getState().departureInFlight).toBe(false);
});
