/** Finds the hired captain and copilot of the player's mission. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { findPilotInSeat } from '../../rules/staff/aircraftAndCrewAvailability.ts';

interface FlightCrew {
  readonly captain: HiredEmployee | null;
  readonly copilot: HiredEmployee | null;
}

const nobody: FlightCrew = { captain: null, copilot: null };

/** Returns the crew that is stored with the mission or, if none is stored, the crew that is assigned to the aircraft. */
export const resolveFlightCrew = (mission: ActiveMission, employees: readonly HiredEmployee[]): FlightCrew => {
  const { isCheckRide, selectedAircraftId, crewSnapshot: crew } = mission;
  if (isCheckRide || selectedAircraftId === undefined) return nobody;
  if (crew) {
    const find = (hiredId: number | null) => employees.find(({ hired_id }) => hired_id === hiredId) ?? null;
    return crew.state === 'CONFIRMED' ? { captain: find(crew.captainHiredId), copilot: find(crew.copilotHiredId) } : nobody;
  }
  return {
    captain: findPilotInSeat(employees, selectedAircraftId, 'CAPTAIN') ?? null,
    copilot: findPilotInSeat(employees, selectedAircraftId, 'COPILOT') ?? null,
  };
};
