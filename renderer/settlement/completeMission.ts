/** The end of a mission that was flown: who gains experience, and what the save still keeps. */
import type { FlownFigures } from '../../bridge/gameState.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/flightDiagnostics.ts';
import { createMissionProgress } from '../state/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { flushPendingLevelUpEmails } from '../state/progressMails.ts';
import { writeSave } from '../state/saveAccess.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { tell } from '../state/windowEvents.ts';

interface FlownWithCrew {
  readonly copilotHiredId: number | null;
  readonly flightHours: number;
  readonly depCat: FlightCategory | null;
  readonly arrCat: FlightCategory | null;
}

interface CompletedXp {
  /** The server has settled the mission: levels and experience come from it. */
  readonly userXpFromServer: boolean;
  /** With the booster, but without the company's H04. */
  readonly missionXpBeforeH04: number;
}

/** The mission stays in the store until the player has seen what it brought. */
export const completeMission = (
  playerXp: number,
  flown: FlownWithCrew,
  { userXpFromServer, missionXpBeforeH04 }: CompletedXp,
  figures: FlownFigures = {},
): void => {
  const { activeMission, phase } = useMissionStore.getState();
  if (userXpFromServer) {
    try {
      refreshMovementProjection();
    } catch (error) {
      console.error('[staff-progress-mail] projection refresh failed', error);
    }
  } else {
    // For as long as the server is away.
    const { flightHours: hours, depCat: departureWeather, arrCat: arrivalWeather } = flown;
    const flight = { hours, departureWeather, arrivalWeather, missionXp: missionXpBeforeH04, playerXp };
    usePlayerStore.getState().addUserXp(playerXp);
    useStaffStore.getState().learnFromFlight(flown.copilotHiredId, flight);
  }
  if (flown.copilotHiredId !== null) {
    useStaffStore.getState().addEmployeeFlightHours(flown.copilotHiredId, flown.flightHours);
  }

  // The main process ends a check ride itself.
  if (!activeMission?.isCheckRide) writeSave((save) => save.clearActiveMission(activeMission?.id, figures));
  if (activeMission) {
    recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_COMPLETED', context: directFlightIdentity(activeMission, phase) });
  }
  useMissionStore.setState({ phase: 'COMPLETED', missionGForce: createMissionProgress().missionGForce });
  tell('wl:mission-completed');
  // Those of a check ride wait for a flight that earns something.
  if (!activeMission?.isCheckRide) flushPendingLevelUpEmails();
};
