import { useMemo } from 'react';
import { isAircraftAiLocked } from '../../rules/missions/aircraftAndCrewEligibility.ts';
import { lacksCopilot } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';

/**
 * Returns the aircraft types that the player could fly from this airport now. If an aircraft is boarded, only its type counts.
 */
export const useAircraftTypesReadyHere = (): ReadonlySet<string> => {
  const fleet = usePlayerStore((player) => player.aircraft);
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const assignedAircraftId = usePlayerStore((player) => player.assignedAircraftId);
  const aiMissions = usePlayerStore((player) => player.aiActiveMissions);
  const employees = useStaffStore((staff) => staff.employees);
  return useMemo(() => {
    const flyable = fleet.filter(
      (aircraft) =>
        aircraft.parked_icao === icao &&
        (assignedAircraftId === null || aircraft.id === assignedAircraftId) &&
        !lacksCopilot(aircraft, employees) &&
        !isAircraftAiLocked(aircraft.id, aiMissions),
    );
    return new Set(flyable.map(({ aircraft_id }) => aircraft_id));
  }, [fleet, icao, assignedAircraftId, aiMissions, employees]);
};
