/**
 * After a flight that no server has settled, moves the aircraft to the destination airport and adds its wear. The server's next
 * answer replaces these values.
 */
import { wearAfterFlight } from '../../rules/flight/aircraftWear.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import {
  applyAircraftEventWithoutServer,
  changeAircraftWithoutServer,
  isAircraftUnknownToServer,
  moveCrewAndComputeAircraftColumns,
} from '../state/aircraftUnknownToServer.ts';
import { mailGrounding } from '../state/maintenanceMails.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import type { FlownFlight } from './flownFlight.ts';

/**
 * Returns the aircraft that was flown. If an old save doesn't name it, returns the aircraft that was recognised at the landing,
 * or else one that is parked at the departure or destination airport.
 */
export const findFlownAircraft = (flight: FlownFlight): OwnedAircraft | undefined => {
  const { isCheckRide, selectedAircraftId, departure, arrival } = flight.mission;
  const known = findAircraft(flight.own?.id);
  if (known || isCheckRide || selectedAircraftId !== undefined) return known;
  const { aircraft } = usePlayerStore.getState();
  const findAt = (icao: string) => aircraft.find(({ parked_icao }) => parked_icao === icao);
  return findAt(departure) ?? findAt(arrival);
};

interface Flight extends Pick<FlownFlight, 'distanceNm' | 'captain' | 'copilot'> {
  readonly arrival: string;
  readonly cruiseSpeedKts: number;
}

export const bringAircraftToArrival = (aircraft: OwnedAircraft, { arrival, captain, copilot, ...way }: Flight): void => {
  const flight = { ...way, p08: sumCrewSkill([captain, copilot], 'P08') };
  const { lifeDepleted, ...hours } = way.distanceNm > 0 ? wearAfterFlight(aircraft, flight) : { lifeDepleted: false };
  const columns = { ...hours, ...moveCrewAndComputeAircraftColumns(aircraft, arrival) };
  changeAircraftWithoutServer(aircraft.id, columns);
  // For an aircraft that the server knows, only the server decides whether its service life is used up.
  if (!lifeDepleted || !isAircraftUnknownToServer(aircraft)) return;
  applyAircraftEventWithoutServer({ ...aircraft, ...columns }, 'LIFE_DEPLETED');
  mailGrounding(aircraft);
};
