import { useEffect, useState } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { Contracts } from './contractsOnBoard.ts';

type Distances = ReadonlyMap<string, number>;

const measure = async (contracts: Contracts, from: string): Promise<Distances | null> => {
  const codes = new Set(contracts.map(({ dep_icao }) => dep_icao));
  if (codes.size === 0) return new Map();
  const [here, departures] = await Promise.all([window.airportsAPI.getByIcao(from), window.airportsAPI.getByIcaos([...codes])]);
  if (!here) return null;
  const byCode = new Map(departures.map(({ icao, lat, lon }) => [icao, haversineNm(here.lat, here.lon, lat, lon)]));
  return new Map(
    contracts.flatMap(({ contract_id, dep_icao }) => {
      const distance = byCode.get(dep_icao);
      return distance === undefined ? [] : [[contract_id, distance] as const];
    }),
  );
};

/** Returns how many nautical miles the player is from each contract's departure airport, by the contract's id. */
export const useDistancesToDepartures = (contracts: Contracts): Distances => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const [distances, setDistances] = useState<Distances>(new Map());
  useEffect(() => {
    let isNewest = true;
    measure(contracts, icao).then(
      (measured) => isNewest && measured && setDistances(measured),
      () => isNewest && setDistances(new Map()),
    );
    return () => {
      isNewest = false;
    };
  }, [contracts, icao]);
  return distances;
};
