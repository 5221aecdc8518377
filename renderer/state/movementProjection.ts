/** Where everybody and everything is, as the main process says: the stores take it over and write nothing back. */
import type { MovementProjection } from '../../rules/records/movement.ts';
import { rowToEmployee } from './employeeRecord.ts';
import { logAiSearchFerry } from './eventLogLines.ts';
import { createRowReader, keepEqual } from './keepEqual.ts';
import { useMissionStore } from './missionStore.ts';
import { rowsToFleet } from './ownedAircraft.ts';
import { usePlayerStore } from './playerStore.ts';
import { queueAuthoritativeEmployeeProgressEmails } from './progressMails.ts';
import { useStaffStore } from './staffStore.ts';

/** The newest one that was applied. Another epoch is another run of the main process, which counts anew. */
let last: Pick<MovementProjection, 'epoch' | 'sequence'> | null = null;

const readEmployees = createRowReader(rowToEmployee);

/** Crews look for missions anew whenever the list of hubs changes: the same hubs stay the same list. */
const keepHubs = (hubIcaos: readonly string[]): readonly string[] => {
  const { hubIcaos: current } = usePlayerStore.getState();
  const isSame = current.length === hubIcaos.length && current.every((icao, index) => icao === hubIcaos[index]);
  return isSame ? current : hubIcaos;
};

/** False for one that is older than what the stores show. */
export const applyMovementProjection = (projection: MovementProjection): boolean => {
  const { epoch, sequence, company, assignedAircraftId, currentAirportIcao, missionCrew } = projection;
  const isSameRun = last?.epoch === epoch;
  if (last && isSameRun && sequence <= last.sequence) return false;

  const player = usePlayerStore.getState();
  const aircraft = keepEqual(player.aircraft, rowsToFleet(projection.aircraft));
  const employees = keepEqual(useStaffStore.getState().employees, readEmployees(projection.employees));
  // All in one go: the screens are drawn once, after the last of the three stores has changed.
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
    aiActiveMissions: keepEqual(player.aiActiveMissions, projection.aiMissions),
    aiActiveMissionsLoaded: true,
  });
  last = { epoch, sequence };
  aircraft.forEach(logAiSearchFerry);
  return true;
};

/** Blocks until the main process has answered, and throws when it can't. */
export const refreshMovementProjection = (): void => {
  applyMovementProjection(window.v1API.getMovementProjection());
};
