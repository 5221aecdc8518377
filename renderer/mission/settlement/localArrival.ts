/** What a flight that no server has settled does to its aircraft. It holds until the server tells where everything is. */
import { wearAfterFlight } from '../../../rules/flight/wear.ts';
import { sumCrewSkill } from '../../../rules/missions/crewSkills.ts';
import { mailGrounding } from '../../autonomous/maintenanceMails.ts';
import { useStaffStore } from '../../employees/staffStore.ts';
import { transitionAircraftState } from '../../state/fleetActions.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { writeSave } from '../../state/saveAccess.ts';
import type { FlownFlight } from './flownFlight.ts';

const moveWithCrew = ({ id, hub_visited }: OwnedAircraft, icao: string): void => {
  const { hubIcaos, setHubVisited } = usePlayerStore.getState();
  if (hub_visited === 0 && hubIcaos.includes(icao)) setHubVisited(id, 1);
  const { employees } = useStaffStore.getState();
  const isAboard = (each: (typeof employees)[number]) => each.assigned_aircraft_id === id && each.pilot_slot !== null;
  for (const { hired_id, status } of employees.filter(isAboard)) {
    writeSave((save) => save.assignStaff({ hired_id, assigned_icao: icao, status }));
  }
  useStaffStore.setState({ employees: employees.map((each) => (isAboard(each) ? { ...each, assigned_icao: icao } : each)) });
};

/** Of the flight only what matters to the aircraft. */
interface Landed extends Pick<FlownFlight, 'distanceNm' | 'captain' | 'copilot'> {
  readonly mission: Pick<FlownFlight['mission'], 'selectedAircraftId' | 'arrival'>;
  readonly type: Pick<FlownFlight['type'], 'cruiseKts'>;
}

export const bringAircraftToArrival = ({ mission, distanceNm, type, captain, copilot }: Landed): void => {
  const aircraft = usePlayerStore.getState().aircraft.find(({ id }) => id === mission.selectedAircraftId);
  if (!aircraft) return;
  moveWithCrew(aircraft, mission.arrival);
  const flight = { distanceNm, cruiseSpeedKts: type.cruiseKts, p08: sumCrewSkill([captain, copilot], 'P08') };
  const { lifeDepleted, ...hours } = distanceNm > 0 ? wearAfterFlight(aircraft, flight) : { lifeDepleted: false };
  usePlayerStore.setState(({ aircraft: fleet }) => ({
    aircraft: fleet.map((each) => (each.id === aircraft.id ? { ...each, ...hours, parked_icao: mission.arrival } : each)),
  }));
  if (!lifeDepleted) return;
  transitionAircraftState(aircraft.id, 'LIFE_DEPLETED');
  mailGrounding(aircraft);
};
