import { expect, test, vi } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission, CrewSnapshot } from '../../rules/records/mission.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

const projection = (epoch: string, sequence: number, news: Partial<MovementProjection> = {}): MovementProjection => ({
  epoch,
  sequence,
  assignedAircraftId: null,
  currentAirportIcao: null,
  aircraft: [],
  employees: [],
  aiMissions: [],
  ...news,
});
const company = { officeLevel: 2, trainingManual: 3, hubTransferUsed: 1, pilotRatingIndex: 1 };

test('a projection is applied only if it is newer than the last one, or from another run of the main process', async () => {
  const { applyMovementProjection, usePlayerStore } = await loadPage(null);
  const arrivals = [
    ['A', 15, true],
    ['A', 15, false],
    ['A', 12, false],
    ['A', 16, true],
    ['B', 1, true],
    ['B', 0, false],
  ] as const;
  for (const [epoch, sequence, isApplied] of arrivals) {
    const { currentAirportIcao: before } = usePlayerStore.getState();
    const place = `${epoch}${sequence}`;
    expect(applyMovementProjection(projection(epoch, sequence, { currentAirportIcao: place }))).toBe(isApplied);
    expect(usePlayerStore.getState().currentAirportIcao).toBe(isApplied ? place : before);
  }
});

test('a projection changes only the values that it contains', async () => {
  const { applyMovementProjection, usePlayerStore } = await loadPage({
    hubs: ['RKSI', 'RKPC'],
    user: castPartialObject<UserStatusRow>({ assigned_aircraft_id: 4, current_airport_icao: 'RJTT', office_level: 3 }),
  });
  const read = usePlayerStore.getState;
  const { hubIcaos } = read();
  const { assignedAircraftId, ...silent } = projection('A', 1);
  applyMovementProjection(silent as MovementProjection);
  expect(read()).toMatchObject({
    assignedAircraftId: 4,
    currentAirportIcao: 'RJTT',
    officeLevel: 3,
    aiActiveMissionsLoaded: true,
  });
  applyMovementProjection(projection('A', 2, { company: { ...company, hubIcaos: ['RKSI', 'RKPC'] } }));
  expect(read()).toMatchObject({
    assignedAircraftId: null,
    officeLevel: 2,
    trainingManual: 3,
    hubTransferUsed: 1,
    pilotRatingIndex: 1,
  });
  expect(read().hubIcaos).toBe(hubIcaos);
  applyMovementProjection(projection('A', 3, { company: { ...company, hubIcaos: ['RKPC', 'RKSI'] } }));
  expect(read().hubIcaos).toEqual(['RKPC', 'RKSI']);
});

test('a projection replaces only the records that have changed', async () => {
  const { applyMovementProjection, usePlayerStore } = await loadPage(null);
  const aircraft = (id: number, hobbs_hours: number) =>
    castPartialObject<OwnedAircraftRow>({ id, parked_icao: 'RKSI', hobbs_hours });
  const fleetAfter = (sequence: number, ...rows: OwnedAircraftRow[]) => {
    applyMovementProjection(projection('A', sequence, { aircraft: rows }));
    return usePlayerStore.getState().aircraft;
  };
  const first = fleetAfter(1, aircraft(1, 10), aircraft(2, 20));
  expect(fleetAfter(2, aircraft(1, 10), aircraft(2, 20))).toBe(first);
  const flown = fleetAfter(3, aircraft(1, 10), aircraft(2, 21));
  expect(flown[0]).toBe(first[0]);
  expect(flown[1]?.hobbs_hours).toBe(21);
  expect(fleetAfter(4, aircraft(1, 10))).toEqual([first[0]]);
});

test('a mail reports new levels of employees, but not the levels that they had before the page loaded', async () => {
  const { applyMovementProjection, takeCalls, events } = await loadPage(null);
  const { flushPendingLevelUpEmails } = await import('./employeeLevelAndRatingMails.ts');
  type Row = MovementProjection['employees'][number];
  const pilot = (current_level: number, current_rating: 'Single' | 'Multi') =>
    castPartialObject<Row>({
      hired_id: 1,
      name: 'Kim',
      role: 'PILOT',
      grade: 'R',
      current_level,
      current_rating,
      server_instance_id: 'k',
    });
  const mailsAfter = (sequence: number, ...employees: Row[]) => {
    applyMovementProjection(projection('A', sequence, { employees }));
    flushPendingLevelUpEmails();
    return takeCalls().map(([, mail]) => mail);
  };
  expect(mailsAfter(1, pilot(4, 'Single'))).toEqual([]);
  expect(mailsAfter(2, pilot(4, 'Multi'))).toEqual([]);
  expect(events).toEqual([]);
  expect(mailsAfter(3, pilot(7, 'Single'))).toEqual([
    expect.objectContaining({ subject: expect.stringMatching(/Kim.*7.*3/), from_name: '운영팀', auto_delete: 1 }),
    expect.objectContaining({ subject: expect.stringContaining('Kim') }),
  ]);
  expect(events).toEqual(['wl:email-added']);
  const two = [
    castPartialObject<Row>({ ...pilot(8, 'Single') }),
    castPartialObject<Row>({ ...pilot(8, 'Single'), server_instance_id: 'new' }),
  ];
  expect(mailsAfter(4, ...two)).toHaveLength(1);
});

const crew = (locked: boolean) =>
  castPartialObject<CrewSnapshot>({ version: 1, state: 'CONFIRMED', locked, aircraftLocalId: 7, copilotHiredId: locked ? 2 : 1 });

test('a projection updates the crew of the mission, but never unlocks a locked crew', async () => {
  const mission = castPartialObject<ActiveMission>({ id: 'm', token: 't', selectedAircraftId: 7 });
  const saved = castPartialObject<UserStatusRow>({ active_mission_json: JSON.stringify(mission), active_mission_phase: 'IDLE' });
  const { applyMovementProjection, useMissionStore } = await loadPage({ user: saved });
  const copilotAfter = (sequence: number, offerToken: string, locked: boolean) => {
    const crewSnapshot = crew(locked);
    const { copilotHiredId } = crewSnapshot;
    applyMovementProjection(projection('A', sequence, { missionCrew: { offerToken, crewSnapshot, copilotHiredId } }));
    return useMissionStore.getState().activeMission?.copilotHiredId;
  };
  expect(copilotAfter(1, 'other', false)).toBeUndefined();
  expect(copilotAfter(2, 't', false)).toBe(1);
  expect(copilotAfter(3, 't', true)).toBe(2);
  expect(copilotAfter(4, 't', false)).toBe(2);
});

test('the page moves the player to another aircraft only after the main process has stored the change', async () => {
  const aircraft = [
    castPartialObject<OwnedAircraftRow>({ id: 7, parked_icao: 'RKSI', server_instance_id: 'a', ai_status: 'IDLE' }),
  ];
  let agrees: boolean | Error = false;
  const answer = () => (agrees instanceof Error ? Promise.reject(agrees) : Promise.resolve(agrees));
  const released = projection('A', 1, { aircraft, assignedAircraftId: 7 });
  const { usePlayerStore, takeCalls } = await loadPage({ aircraft }, { saveUser: answer, getMovementProjection: () => released });
  const { persistUserAircraft } = await import('./playerAircraftAndCrewMissions.ts');
  for (agrees of [false, new Error('CREW_LOCKED')]) {
    expect(await persistUserAircraft(7)).toBe(false);
    expect(usePlayerStore.getState().assignedAircraftId).toBeNull();
  }
  agrees = true;
  takeCalls();
  expect(await persistUserAircraft(7)).toBe(true);
  expect(usePlayerStore.getState()).toMatchObject({ assignedAircraftId: 7, aiActiveMissionsLoaded: true });
  const audit = { aircraft_instance_id: 'a', player_assigned: true, parked_icao: 'RKSI' };
  expect(takeCalls().at(-1)).toMatchObject(['record', audit]);
});

test("cancelling a pilot's missions stops at the first mission that the server doesn't cancel", async () => {
  const aiCancel = vi.fn(async (session: unknown) => ({ ok: session !== 'kept' }));
  const getMovementProjection = vi.fn(() => projection('A', 1));
  const { usePlayerStore, takeCalls } = await loadPage(null, { aiCancel, getMovementProjection });
  const { cancelAiMission } = await import('./playerAircraftAndCrewMissions.ts');
  type Mission = MovementProjection['aiMissions'][number];
  const fly = (...sessions: (string | null)[]) =>
    usePlayerStore
      .getState()
      .setAiActiveMissions(sessions.map((id) => castPartialObject<Mission>({ pilot_hired_id: 1, server_session_id: id })));
  fly('one', 'kept', null);
  await cancelAiMission(1);
  expect(takeCalls()).toEqual([
    ['aiCancel', 'one'],
    ['aiCancel', 'kept'],
  ]);
  fly('one', null);
  await cancelAiMission(1);
  expect(takeCalls()).toEqual([['aiCancel', 'one'], ['cancelPilot', 1], ['getMovementProjection']]);
  expect(usePlayerStore.getState().aiActiveMissions).toEqual([]);
});
