import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { lacksCopilot } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { getAircraftDisplayName } from '../looks/aircraftNames.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { fill, t } from '../texts/texts.ts';
import { useAssignment } from './useAcceptObstacle.ts';

/**
 * Shows why the boarded aircraft can't take any offer of the board: it is at another airport, as after a check ride, or lacks a
 * first officer.
 */
export const BoardedAircraftHint = () => {
  const aircraft = usePlayerStore((player) => player.aircraft.find(({ id }) => id === player.assignedAircraftId));
  const employees = useStaffStore((staff) => staff.employees);
  const assignment = useAssignment();
  if (!aircraft || !assignment) return null;
  if (assignment.relocationCost !== undefined)
    return <p className="hint">{fill(t('mls_aircraft_elsewhere'), { icao: msfsAirportCode(aircraft.parked_icao) })}</p>;
  if (!assignment.allowed || !lacksCopilot(aircraft, employees)) return null;
  return (
    <p className="hint">
      {getAircraftDisplayName(aircraft)}: {t('miss_err_no_copilot')}
    </p>
  );
};
