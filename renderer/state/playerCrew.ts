/** What the player decides about his aircraft and crews and the main process must confirm first. */
import { refreshMovementProjection } from './movementProjection.ts';
import { forgetSteps } from './nextSteps.ts';
import { findAircraft, usePlayerStore } from './playerStore.ts';
import { dataOf } from './serverAnswers.ts';

/** False when the main process refuses: a mission or a return to the hub may forbid the change. */
export const persistUserAircraft = async (aircraftId: number | null): Promise<boolean> => {
  const saved = await window.gameStateAPI?.saveUser({ assigned_aircraft_id: aircraftId }).catch(() => false);
  // Whatever seat he had wanted before.
  await forgetSteps('TAKE_SEAT');
  if (!saved) return false;
  usePlayerStore.setState({ assignedAircraftId: aircraftId });
  try {
    refreshMovementProjection();
  } catch (error) {
    console.error('[player aircraft] projection refresh failed:', error);
  }
  const aircraft = findAircraft(aircraftId);
  window.aircraftAuditAPI?.record({
    event: 'PLAYER_AIRCRAFT_ASSIGNMENT_CONFIRMED',
    aircraft_instance_id: aircraft?.server_instance_id ?? null,
    player_assigned: aircraftId !== null,
    parked_icao: aircraft?.parked_icao ?? null,
  });
  return true;
};

const isCancelled = (session: string): Promise<boolean> =>
  dataOf(window.v1API.aiCancel(session)).then(
    () => true,
    () => false,
  );

/** Stops at the first mission that the server doesn't cancel. */
export const cancelAiMission = async (pilotHiredId: number): Promise<void> => {
  const missions = usePlayerStore.getState().aiActiveMissions.filter(({ pilot_hired_id }) => pilot_hired_id === pilotHiredId);
  for (const { server_session_id: session } of missions) {
    if (session && !(await isCancelled(session))) return;
  }
  if (missions.some(({ server_session_id }) => !server_session_id)) await window.aiMissionsAPI.cancelPilot(pilotHiredId);
  refreshMovementProjection();
};
