/** Works out whether the player's aircraft can take a contract, and what it costs to get to the departure airport. */
import { useEffect, useState } from 'react';
import { calculateAircraftTravelCost } from '../../rules/fleet/ferry.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import {
  competitiveCandidateEligibilityReason,
  contractRequirementsOf,
} from '../../rules/missions/aircraftUnsuitableForContract.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAirports } from '../state/referenceData.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';
import {
  explainUnsuitableAircraft,
  listEligibleTypes,
  useAircraftAssignedToPlayer,
  useContractAircraftTypes,
} from './aircraftForContracts.ts';
import { fetchRouteWeather } from './claimContractForCompany.ts';

/** Loads the contract's two airports and the one where the player is. Each is undefined until it is loaded. */
const useContractAirports = ({ dep_icao, arr_icao }: CompetitiveContract) => {
  const current = usePlayerStore((player) => player.currentAirportIcao);
  const dep = useAirports((airports) => airports[dep_icao]);
  const arr = useAirports((airports) => airports[arr_icao]);
  const here = useAirports((airports) => airports[current]);
  const hasFailed = useAsyncResult(
    async () => {
      const codes = [dep_icao, arr_icao, current];
      await loadAirports(codes);
      const known = useAirports.getState();
      return codes.some((code) => known[code] === undefined);
    },
    [dep_icao, arr_icao, current],
    false,
    '[contracts] no airports:',
  );
  return { dep, arr, here, hasFailed };
};

export const useContractDetails = (contract: CompetitiveContract, now: ServerMs) => {
  const { dep, arr, here, hasFailed } = useContractAirports(contract);
  const { types, hasFailed: lacksTypes } = useContractAircraftTypes();
  const fleet = usePlayerStore((player) => player.aircraft);
  const crewMissions = usePlayerStore((player) => player.aiActiveMissions);
  const assigned = useAircraftAssignedToPlayer();
  // The weather cache doesn't report changes. So this counter renders the details again once the weather has been fetched.
  const [, setWeatherRound] = useState(0);
  useEffect(() => {
    let isShown = true;
    if (dep && arr) void fetchRouteWeather([dep, arr]).then(() => isShown && setWeatherRound((round) => round + 1));
    return () => {
      isShown = false;
    };
  }, [dep, arr]);

  const requirements = contractRequirementsOf(contract, dep?.type ?? null, arr?.type ?? null);
  const reason = assigned
    ? competitiveCandidateEligibilityReason({
        ...requirements,
        ownedAircraft: assigned,
        activeAiAircraftIds: new Set(crewMissions.map(({ aircraft_own_id }) => aircraft_own_id)),
        aircraft: types.find(({ aircraft_id }) => aircraft_id === assigned.aircraft_id),
      })
    : 'unavailable';
  const wayNm = here && dep ? distanceNm(here, dep) : null;
  const left = parseServerTimeMs(contract.expires_at) - now;
  return {
    ends: dep && arr ? ([dep, arr] as const) : null,
    hasFailed: hasFailed || lacksTypes,
    assigned,
    isEligible: reason === null,
    /** Why the player's aircraft can't take the contract. Null when it can, and while the data are still loading. */
    misfit: dep && arr && types.length > 0 ? explainUnsuitableAircraft(assigned, reason) : null,
    isOpen: contract.status === 'AVAILABLE' && !(left <= 0),
    /** The minutes until the contract expires. Null when the server has sent an unreadable `expires_at`. */
    minutesLeft: Number.isNaN(left) ? null : Math.max(0, Math.ceil(left / 60_000)),
    eligibleTypes: listEligibleTypes(types, requirements, fleet),
    relocation:
      assigned && wayNm !== null
        ? { distanceNm: Math.round(wayNm), cost: calculateAircraftTravelCost(wayNm, assigned.category) }
        : null,
  };
};

export type ContractDetails = ReturnType<typeof useContractDetails>;
