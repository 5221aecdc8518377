import { expect, test, vi } from 'vitest';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import type { ActiveMission, CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { createTelemetryAndConnectionState } from '../diagnostics/simulatorState.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createAcceptedMissionWriter } from './acceptedMission.ts';
import { recordMissionPrepareReady } from './completedFlightPriceInSave.ts';
import { createMissionSaveHandler, type SaveMissionServices } from './storeMissionFromPage.ts';

const mission = { id: 'm', token: 't', selectedAircraftId: 1 } as ActiveMission;
const crewSnapshot: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: true,
  aircraftLocalId: 1,
  aircraftInstanceId: 'a',
  captainHiredId: null,
  captainInstanceId: null,
  copilotHiredId: null,
  copilotInstanceId: null,
};

/** Simulates a crew change that lasts until the returned function is called. Until then, no mission can be saved. */
const changeCrews = ({
  missionCrewCoordinator,
}: Pick<ReturnType<typeof createSaveWithSimulatedPage>, 'missionCrewCoordinator'>) => {
  let end = (): void => undefined;
  const change = new Promise<void>((resolve) => {
    end = resolve;
  });
  void missionCrewCoordinator.run(() => change);
  return () => end();
};

const createFlight = (phase: MissionPhase, progress: StoredMissionProgress = {}) => {
  const played = createSaveWithSimulatedPage();
  const { gameState: db, clock } = played;
  db.exec('INSERT INTO user_status (id) VALUES (1)');
  storeMission(db, { ...mission, crewSnapshot }, phase, progress);
  const simulatorState = createTelemetryAndConnectionState();
  const diagnostics = { ...createSilentDiagnostics(), simulatorState };
  const maintenanceWritesFrozen = vi.fn(() => false);
  const services: SaveMissionServices = {
    ...played,
    diagnostics,
    maintenanceWritesFrozen,
    save: { getGameStateDb: () => db },
    accountRequests: () => [],
    crewRosterRequestsInFlight: () => 0,
    authorityStatus: () => ({ phase: 'READY' }),
    hasProjectionFailure: () => false,
    maintenanceRetiredToken: () => 'settled',
    matchAircraftAtcType: (_atcType, title) => ({ aircraft_id: title === 'Airliner' ? 'AL001' : '' }),
  };
  const save = createMissionSaveHandler(services);
  const see = (ago: number, changes: object = {}) => {
    simulatorState.departureGroundSample = { ...sample, onGround: false, at: clock.now() - ago, ...changes };
  };
  const fly = (to: MissionPhase, changes: Partial<ActiveMission> = {}) =>
    save(JSON.stringify({ ...mission, ...changes }), to, '{}');
  const accept = createAcceptedMissionWriter(services);
  return { ...played, maintenanceWritesFrozen, see, fly, accept, stored: () => readStoredMissionCrewState(db) };
};

test.each([
  ['used when just seen in the air', 5000, {}, 'AL001'],
  ['ignored when seen too long ago', 5001, {}, undefined],
  ['ignored when still on the ground', 0, { onGround: true }, undefined],
  ['ignored when moved in slew mode', 0, { isSlewActive: true }, undefined],
  ['ignored when unknown', 0, { title: 'Kite' }, undefined],
])(
  'the fuel is priced for the aircraft that has just taken off in the simulator: its type is %s',
  async (_, ago, changes, expected) => {
    const { see, fly, stored } = createFlight('AT_DEPARTURE');
    see(ago, changes);
    expect(await fly('IN_FLIGHT')).toBe(true);
    expect(stored().progress?.fuelAircraftTypeId).toBe(expected);
    see(0, { title: 'Kite' });
    await fly('APPROACHING_ARRIVAL');
    expect(stored().progress?.fuelAircraftTypeId).toBe(expected);
  },
);

test("after the next take-off, the save no longer contains the previous flight's aircraft type, or the note that the previous flight was invalid", async () => {
  const { fly, stored } = createFlight('APPROACHING_ARRIVAL', {
    fuelAircraftTypeId: 'SP002',
    flightValidation: { invalidated: true },
  });
  await fly('AT_DEPARTURE');
  expect(stored().progress).toMatchObject({ flightValidation: { invalidated: true } });
  await fly('IN_FLIGHT');
  expect(stored().progress).not.toHaveProperty('fuelAircraftTypeId');
  expect(stored().progress?.flightValidation?.invalidated).toBeFalsy();
});

test("if a mission can't be saved at once, it is saved later with the time at which the page sent it", async () => {
  const flight = createFlight('AT_DEPARTURE');
  const { see, fly, stored, signIn, clock } = flight;
  const endChange = changeCrews(flight);
  see(0);
  const sentAt = clock.now();
  const saves = [fly('IN_FLIGHT'), fly('APPROACHING_ARRIVAL')];
  see(0, { onGround: true });
  await clock.advance(60_000);
  expect(stored().phase).toBe('AT_DEPARTURE');
  endChange();
  expect(await Promise.all(saves)).toEqual([true, true]);
  const landingDetection = { crashArmedAt: sentAt };
  expect(stored()).toMatchObject({ phase: 'APPROACHING_ARRIVAL', progress: { fuelAircraftTypeId: 'AL001', landingDetection } });

  const endAnother = changeCrews(flight);
  const late = fly('INTER_STOP');
  signIn('account:8');
  endAnother();
  expect(await late).toBe(false);
  expect(stored().phase).toBe('APPROACHING_ARRIVAL');
});

test("a mission that is paid early because of a server shutdown can't be changed any more", async () => {
  // A completed mission can be replaced, but not by a mission that was paid early because of a server shutdown.
  expect(await createFlight('COMPLETED').fly('IDLE', { token: 'settled' })).toBe(false);
  const { fly, stored, maintenanceWritesFrozen } = createFlight('IN_FLIGHT');
  maintenanceWritesFrozen.mockReturnValueOnce(true);
  expect(await fly('APPROACHING_ARRIVAL')).toBe(false);
  expect(stored().phase).toBe('IN_FLIGHT');
});

test('the price that the server has computed for a flight is stored only with this flight', () => {
  const { gameState, stored } = createFlight('IN_FLIGHT');
  recordMissionPrepareReady(gameState, 'before', { net_earned: 5 } as ServerSettlement);
  expect(stored().progress).not.toHaveProperty('settlementPrep');
});

test("a mission can't be accepted while another one is active", () => {
  const next = { offer_token: 'next', mission_id: 'n', fuel_item_id: null, xp_item_id: null, progress_json: '{}' };
  const mission_json = JSON.stringify({ ...mission, id: 'n', token: 'next' });
  expect(() => createFlight('IN_FLIGHT').accept({ ...next, mission_json })).toThrow('ACTIVE_MISSION_EXISTS');
});
