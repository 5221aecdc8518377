import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports } from '../state/referenceData.ts';

/** Loads every airport at which the fleet is, to which it flies, or where the company has a hub. */
export const useFleetAirports = (): void => {
  const icaos = usePlayerStore(({ aircraft, aiActiveMissions, hubIcaos }) => {
    const ends = aiActiveMissions.flatMap(({ from_icao, to_icao }) => [from_icao, to_icao]);
    const places = aircraft.flatMap((each) => [each.parked_icao, each.transit_from_icao, each.transit_to_icao, each.dealer_icao]);
    return [...new Set([...hubIcaos, ...places, ...ends])].filter(Boolean).sort().join(' ');
  });
  useEffect(() => {
    void loadAirports(icaos ? icaos.split(' ') : []);
  }, [icaos]);
};
