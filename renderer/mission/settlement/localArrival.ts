/** What a flight that no server has settled does to its aircraft. It holds until the server tells where everything is. */
import { wearAfterFlight } from '../../../rules/flight/wear.ts';
import { sumCrewSkill } from '../../../rules/missions/crewSkills.ts';
import { mailGrounding } from '../../autonomous/maintenanceMails.ts';
import { useStaffStore } from '../../employees/staffStore.ts';
import { transitionAircraftState } from '../../state/fleetActions.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { writeSave } from '../../state/saveAccess.ts';
import { ownAircraft } from './flightRecords.ts';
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

/** Missions of old saves don't name it: then it is the one that was recognised, else one that stands at either end. */
export const findFlownAircraft = (flight: FlownFlight): OwnedAircraft | undefined => {
  const { isCheckRide, selectedAircraftId, departure, arrival } = flight.mission;
  const known = ownAircraft(flight);
  if (known || isCheckRide || selectedAircraftId !== undefined) return known ?? undefined;
  const { aircraft } = usePlayerStore.getState();
  const findAt = (icao: string) => aircraft.find(({ parked_icao }) => parked_icao === icao);
  return findAt(departure) ?? findAt(arrival);
};

interface Flight extends Pick<FlownFlight, 'distanceNm' | 'captain' | 'copilot'> {
  readonly arrival: string;
  readonly cruiseSpeedKts: number;
}

export const bringAircraftToArrival = (aircraft: OwnedAircraft, { arrival, captain, copilot, ...way }: Flight): void => {
  moveWithCrew(aircraft, arrival);
  const flight = { ...way, p08: sumCrewSkill([captain, copilot], 'P08') };
  const { lifeDepleted, ...hours } = way.distanceNm > 0 ? wearAfterFlight(aircraft, flight) : { lifeDepleted: false };
  usePlayerStore.setState(({ aircraft: fleet }) => ({
    aircraft: fleet.map((each) => (each.id === aircraft.id ? { ...each, ...hours, parked_icao: arrival } : each)),
  }));
  if (!lifeDepleted) return;
  transitionAircraftState(aircraft.id, 'LIFE_DEPLETED');
  mailGrounding(aircraft);
};
