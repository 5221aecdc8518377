/** The end of a mission that was flown: who gains experience, and what the save still keeps. */
import type { FlightCategory } from '../../rules/records/mission.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { pilotFlightXp } from '../../rules/staff/growth.ts';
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

/** What an employee gains by his own work while the player flies. */
const ownActivityXp = ({ role, status }: HiredEmployee, staffCount: number): number => {
  if (status !== 'ASSIGNED') return 0;
  return { DISPATCHER: 7, HR: Math.max(1, staffCount), MECHANIC: 8, PILOT: 0 }[role];
};

/** Without the server the page reckons by itself, for as long as the server is away. */
const distributeXp = (playerXp: number, missionXpBeforeH04: number, flown: FlownWithCrew): void => {
  const { employees: staff, addEmployeeXp } = useStaffStore.getState();
  const { copilotHiredId } = flown;
  usePlayerStore.getState().addUserXp(playerXp);
  for (const { hired_id } of staff) {
    if (hired_id !== copilotHiredId) addEmployeeXp(hired_id, Math.max(1, Math.round(missionXpBeforeH04 / 10)));
  }
  for (const employee of staff) {
    const amount = ownActivityXp(employee, staff.length);
    if (amount > 0) addEmployeeXp(employee.hired_id, amount, { source: 'OWN_ACTIVITY' });
  }
  if (copilotHiredId === null) return;

  addEmployeeXp(copilotHiredId, Math.round(playerXp * 0.7), { hrIncluded: true });
  const copilot = useStaffStore.getState().employees.find(({ hired_id }) => hired_id === copilotHiredId);
  const { level, addUserXp } = usePlayerStore.getState();
  if (!copilot || copilot.current_level >= level) return;
  const { flightHours: hours, depCat: departureWeather, arrCat: arrivalWeather } = flown;
  addUserXp(Math.round(pilotFlightXp({ hours, departureWeather, arrivalWeather, ratio: 1 }) * 0.1));
};

/** The mission stays in the store until the player has seen what it brought. */
export const completeMission = (
  playerXp: number,
  flown: FlownWithCrew,
  { userXpFromServer, missionXpBeforeH04 }: CompletedXp,
): void => {
  const { activeMission, phase } = useMissionStore.getState();
  if (userXpFromServer) {
    try {
      refreshMovementProjection();
    } catch (error) {
      console.error('[staff-progress-mail] projection refresh failed', error);
    }
  } else {
    distributeXp(playerXp, missionXpBeforeH04, flown);
  }
  if (flown.copilotHiredId !== null) {
    useStaffStore.getState().addEmployeeFlightHours(flown.copilotHiredId, flown.flightHours);
  }

  // The main process ends a check ride itself.
  if (!activeMission?.isCheckRide) writeSave((save) => save.clearActiveMission(activeMission?.id));
  if (activeMission) {
    recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_COMPLETED', context: directFlightIdentity(activeMission, phase) });
  }
  useMissionStore.setState({ phase: 'COMPLETED', missionGForce: createMissionProgress().missionGForce });
  tell('wl:mission-completed');
  // Those of a check ride wait for a flight that earns something.
  if (!activeMission?.isCheckRide) flushPendingLevelUpEmails();
};
