/** What a flight that no server has settled does to its aircraft. It holds until the server tells where everything is. */
import { wearAfterFlight } from '../../rules/flight/wear.ts';
import { sumCrewSkill } from '../../rules/missions/crewSkills.ts';
import { changeHere, isLocal, moveHere, placeAt } from '../state/localAircraft.ts';
import { mailGrounding } from '../state/maintenanceMails.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import type { FlownFlight } from './flownFlight.ts';

/** Missions of old saves don't name it: then it is the one that was recognised, else one that stands at either end. */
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
  const columns = { ...hours, ...placeAt(aircraft, arrival) };
  changeHere(aircraft.id, columns);
  // How old the others are is for the server to say.
  if (!lifeDepleted || !isLocal(aircraft)) return;
  moveHere({ ...aircraft, ...columns }, 'LIFE_DEPLETED');
  mailGrounding(aircraft);
};
