/**
 * Stores which aircraft the player flies, and cancels missions of hired crews. The page shows a change only after the main
 * process has made it.
 */
import { refreshMovementProjection } from './movementProjection.ts';
import { findAircraft, usePlayerStore } from './playerStore.ts';
import { readAnswerData } from './serverAnswers.ts';
import { forgetNextSteps } from './stepsAfterAnswer.ts';

/**
 * Stores which aircraft the player flies. Returns false when the main process refuses, for example during a mission or while the
 * aircraft is returning to the hub.
 */
export const persistUserAircraft = async (aircraftId: number | null): Promise<boolean> => {
  const saved = await window.gameStateAPI?.saveUser({ assigned_aircraft_id: aircraftId }).catch(() => false);
  // The player's latest choice counts: an earlier wish for another seat is forgotten, even if the main process has refused the
  // new choice.
  await forgetNextSteps('TAKE_SEAT');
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
  readAnswerData(window.v1API.aiCancel(session)).then(
    () => true,
    () => false,
  );

/** Cancels the missions that this pilot is flying. Stops at the first one that the server doesn't cancel. */
export const cancelAiMission = async (pilotHiredId: number): Promise<void> => {
  const missions = usePlayerStore.getState().aiActiveMissions.filter(({ pilot_hired_id }) => pilot_hired_id === pilotHiredId);
  for (const { server_session_id: session } of missions) {
    if (session && !(await isCancelled(session))) return;
  }
  if (missions.some(({ server_session_id }) => !server_session_id)) await window.aiMissionsAPI.cancelPilot(pilotHiredId);
  refreshMovementProjection();
};
