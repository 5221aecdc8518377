/** Finds the hired captain and copilot of the player's mission. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';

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
  const inSeat = (seat: HiredEmployee['pilot_slot']) =>
    employees.find(
      ({ role, pilot_slot, assigned_aircraft_id }) =>
        role === 'PILOT' && pilot_slot === seat && assigned_aircraft_id === selectedAircraftId,
    ) ?? null;
  return { captain: inSeat('CAPTAIN'), copilot: inSeat('COPILOT') };
};
