/** Sends a hired crew on a mission, through page, main process and game server. */
import { expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createCrewedCompany } from '../../main/autonomous/testCrewedCompany.ts';
import { startSharedProgram } from '../../main/sync/testProgram.ts';
import { aiMissionExists, aiSearchDraw } from '../../rules/autonomous/chanceThatAirportHasMission.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const game = await startSharedProgram(gameServer);

/** Starts new searches until one finds no mission at the aircraft's own airport, so that the crew has to fly elsewhere first. */
const leaveNothingAtHome = async (id: number): Promise<void> => {
  const { plan } = await game.v1API.aiSearch(id, { action: 'begin' });
  if (!plan) throw new Error('NO_PLAN');
  if (!aiMissionExists('large_airport', () => aiSearchDraw(plan.id, plan.origin))) return;
  await game.v1API.aiSearch(id, { action: 'wait', searchId: plan.id });
  switches.clock({ advance_sec: 360 });
  await leaveNothingAtHome(id);
};

test('if a hired crew finds no mission at its own airport, it flies to another airport, and is paid for a mission from there', async () => {
  switches.pace({ ai_total_sec: 600 });
  const { id } = await createCrewedCompany(gameServer, game);
  await leaveNothingAtHome(id);
  vi.stubGlobal('window', Object.assign(new EventTarget(), game));
  const { findAircraft } = await import('../state/playerStore.ts');
  const { useStaffStore } = await import('../state/staffStore.ts');
  const { useMissionStore } = await import('../state/missionStore.ts');
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  const { refreshMovementProjection } = await import('../state/movementProjection.ts');
  const { confirmTransitArrival } = await import('../hangar/fleetActions.ts');
  const { useReceipts } = await import('../settlement/crewFlightReceipts.ts');
  const { createCompletionHandlers } = await import('./missionCompletion.ts');
  const { dispatchAiMission } = await import('./dispatch.ts');
  refreshMovementProjection();
  useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({ id: 'own' }) });
  useSimConnectStore.setState({ flightData: castPartialObject<ReceivedFlightData>({ groundSpeed: 0 }) });
  const dispatch = () => {
    const [captain, aircraft] = [useStaffStore.getState().employees.find(({ pilot_slot }) => pilot_slot), findAircraft(id)];
    return captain && aircraft ? dispatchAiMission(captain, aircraft, () => true) : null;
  };

  expect(await dispatch()).toBeNull();
  const { transit_to_icao: start = null, transit_eta: eta = null } = findAircraft(id) ?? {};
  expect(start).not.toBeNull();
  switches.clock({ advance_sec: 3600 });
  expect(await confirmTransitArrival(id, start ?? '', eta)).toBe(true);
  const mission = await dispatch();
  expect(mission).toMatchObject({ from_icao: start, aircraft_own_id: id });
  if (!mission) return;
  switches.clock({ advance_sec: 600 });
  await createCompletionHandlers(() => undefined).handleAiComplete({ ...mission, elapsed_sec: mission.total_sec });
  expect(useReceipts.getState().queue).toMatchObject([{ id: mission.id, status: 'DONE' }]);
  expect(findAircraft(id)).toMatchObject({ parked_icao: mission.to_icao, ai_status: 'IDLE' });
});
