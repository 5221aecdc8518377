/** Copies into the stores what the main process reports about aircraft, staff and player. Never changes the save. */
import type { MovementProjection } from '../../rules/records/movement.ts';
import { queueAuthoritativeEmployeeProgressEmails } from './employeeLevelAndRatingMails.ts';
import { rowToEmployee } from './employeeRowConversion.ts';
import { logAiSearchFerry } from './eventLogLines.ts';
import { useMissionStore } from './missionStore.ts';
import { rowsToFleet } from './ownedAircraft.ts';
import { usePlayerStore } from './playerStore.ts';
import { createRowReader, reuseUnchangedRows } from './reuseUnchangedRows.ts';
import { useStaffStore } from './staffStore.ts';

/**
 * The newest projection that was applied. `epoch` names a run of the main process, and `sequence` grows with each projection of
 * that run.
 */
let last: Pick<MovementProjection, 'epoch' | 'sequence'> | null = null;

const readEmployees = createRowReader(rowToEmployee);

/** Returns the old array when the hubs are the same. A new array would make the hired crews search for missions again. */
const keepHubs = (hubIcaos: readonly string[]): readonly string[] => {
  const { hubIcaos: current } = usePlayerStore.getState();
  const isSame = current.length === hubIcaos.length && current.every((icao, index) => icao === hubIcaos[index]);
  return isSame ? current : hubIcaos;
};

/**
 * Copies the projection into the stores. If it isn't newer than the last one from the same run of the main process, returns false
 * and changes nothing.
 */
export const applyMovementProjection = (projection: MovementProjection): boolean => {
  const { epoch, sequence, company, assignedAircraftId, currentAirportIcao, missionCrew } = projection;
  const isSameRun = last?.epoch === epoch;
  if (last && isSameRun && sequence <= last.sequence) return false;

  const player = usePlayerStore.getState();
  const aircraft = reuseUnchangedRows(player.aircraft, rowsToFleet(projection.aircraft));
  const employees = reuseUnchangedRows(useStaffStore.getState().employees, readEmployees(projection.employees));
  // The three stores are changed without waiting for anything in between, so that the screens are rendered only once.
  if (missionCrew) useMissionStore.getState().adoptMissionCrewProjection(missionCrew);
  if (isSameRun) {
    const confirmed = employees.flatMap(({ server_instance_id: instance_id, current_level, current_rating }) =>
      instance_id ? { instance_id, current_level, current_rating } : [],
    );
    queueAuthoritativeEmployeeProgressEmails(useStaffStore.getState().employees, confirmed);
  }
  useStaffStore.setState({ employees });
  usePlayerStore.setState({
    ...(company && { ...company, hubIcaos: keepHubs(company.hubIcaos) }),
    aircraft,
    ...(assignedAircraftId !== undefined && { assignedAircraftId }),
    ...(currentAirportIcao && { currentAirportIcao }),
    aiActiveMissions: reuseUnchangedRows(player.aiActiveMissions, projection.aiMissions),
    aiActiveMissionsLoaded: true,
  });
  last = { epoch, sequence };
  aircraft.forEach(logAiSearchFerry);
  return true;
};

/**
 * Gets the newest projection from the main process, and applies it. The page freezes until the answer comes. Throws when the call
 * fails.
 */
export const refreshMovementProjection = (): void => {
  applyMovementProjection(window.v1API.getMovementProjection());
};
