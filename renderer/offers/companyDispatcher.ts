/** Finds the company's best dispatcher, and whether the player is near enough to the hub for the dispatcher's skills to count. */
import { useEffect } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { isDispatcherWithinRadius, pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { PlayerState } from '../state/playerStoreTypes.ts';
import { loadAirports, useAirports } from '../state/referenceData.ts';
import { type StaffStore, useStaffStore } from '../state/staffStore.ts';

type Whereabouts = Pick<PlayerState, 'currentAirportIcao' | 'hubIcaos'>;

const placesOf = ({ currentAirportIcao, hubIcaos }: Whereabouts): string[] => [currentAirportIcao, ...hubIcaos.slice(0, 1)];

const findDispatcher = (
  whereabouts: Whereabouts,
  employees: StaffStore['employees'],
  airports: Readonly<Record<string, Position | null>>,
) => {
  const [icao = '', hub] = placesOf(whereabouts);
  const [here, home] = [airports[icao], airports[hub ?? '']];
  const distanceNm = here && home ? haversineNm(here.lat, here.lon, home.lat, home.lon) : null;
  const best = pickBestDispatcherClient(employees);
  return { best, isEffective: isDispatcherWithinRadius(best, icao === hub ? 0 : distanceNm) };
};

/**
 * Returns the company's best dispatcher, and whether the dispatcher's skills count where the player is. Loads the airports first,
 * because this depends on the distance to the hub.
 */
export const findCompanyDispatcher = async () => {
  await loadAirports(placesOf(usePlayerStore.getState()));
  return findDispatcher(usePlayerStore.getState(), useStaffStore.getState().employees, useAirports.getState());
};

export const useCompanyDispatcher = () => {
  const currentAirportIcao = usePlayerStore((player) => player.currentAirportIcao);
  const hubIcaos = usePlayerStore((player) => player.hubIcaos);
  const employees = useStaffStore((staff) => staff.employees);
  const airports = useAirports();
  useEffect(() => void loadAirports(placesOf({ currentAirportIcao, hubIcaos })), [currentAirportIcao, hubIcaos]);
  return findDispatcher({ currentAirportIcao, hubIcaos }, employees, airports);
};
