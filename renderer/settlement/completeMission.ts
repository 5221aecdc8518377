/** Ends a mission that was flown: hands out the experience, and removes the mission from the save. */
import type { TotalsAfterFlight } from '../../bridge/gameState.ts';
import type { FlightCategory } from '../../rules/records/mission.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { triggerCloudSaveUpload } from '../state/cloudSaveUpload.ts';
import { flushPendingLevelUpEmails } from '../state/employeeLevelAndRatingMails.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { createEmptyMissionProgress } from '../state/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { writeUntilDone } from '../state/readAndWriteSave.ts';
import { useStaffStore } from '../state/staffStore.ts';

interface FlownWithCrew {
  readonly copilotHiredId: number | null;
  readonly flightHours: number;
  readonly depCat: FlightCategory | null;
  readonly arrCat: FlightCategory | null;
}

interface CompletedXp {
  /** Whether the server has settled the mission. If so, it also sends the new levels and the experience. */
  readonly userXpFromServer: boolean;
  /** The experience for the mission, including the booster but not the bonus of the HR skill H04. */
  readonly missionXpBeforeH04: number;
}

/** Ends the mission in the save, and adds experience. The store keeps the mission until the player has seen the result. */
export const completeMission = (
  playerXp: number,
  flown: FlownWithCrew,
  { userXpFromServer, missionXpBeforeH04 }: CompletedXp,
  figures: TotalsAfterFlight = {},
): void => {
  const { activeMission, phase } = useMissionStore.getState();
  if (userXpFromServer) {
    void runOrLogError('[staff-progress-mail] projection refresh', refreshMovementProjection);
  } else {
    // Without a server, the page itself computes the experience.
    const { flightHours: hours, depCat: departureWeather, arrCat: arrivalWeather } = flown;
    const flight = { hours, departureWeather, arrivalWeather, missionXp: missionXpBeforeH04, playerXp };
    usePlayerStore.getState().addUserXp(playerXp);
    useStaffStore.getState().learnFromFlight(flown.copilotHiredId, flight);
  }
  if (flown.copilotHiredId !== null) {
    useStaffStore.getState().addEmployeeFlightHours(flown.copilotHiredId, flown.flightHours);
  }

  // A check ride isn't removed from the save here, because the main process does that itself.
  if (!activeMission?.isCheckRide) {
    void writeUntilDone(() => window.gameStateAPI.clearActiveMission(activeMission?.id, figures));
  }
  if (activeMission) {
    recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_COMPLETED', context: directFlightIdentity(activeMission, phase) });
  }
  useMissionStore.setState({ phase: 'COMPLETED', missionGForce: createEmptyMissionProgress().missionGForce });
  sendEventWithinPage('wl:mission-completed');
  // Mails about new levels are never sent after a check ride. They wait for the next ordinary flight.
  if (!activeMission?.isCheckRide) flushPendingLevelUpEmails();
  // If the program crashes later, the player still finds this flight on another computer. The delay lets all records be written.
  triggerCloudSaveUpload(5000, { silent: true });
};
