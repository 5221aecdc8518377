/** Measures how long the player waits for an airport's list of mission offers. */
import path from 'node:path';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import {
  missionReferenceCandidates,
  pickAircraftTypeForOffer,
  selectMissionAircraft,
} from '../../rules/missions/aircraftChoiceForOffer.ts';
import { calcReward, resolveMissionBaseReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { createBoardOffers, type MissionBoardInput } from '../../rules/missions/missionBoardOffers.ts';
import type { MissionCandidate } from '../../rules/records/mission.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { aircraft as catalogue } from '../data/aircraft.ts';

const now = parseServerTimeMs('2026-11-01T12:00:00Z');

/** Computes an offer's reward in the same way as the page does for each offer that it shows. */
const priceOffer = (
  { fleet, assignedAircraftId }: MissionBoardInput,
  offer: MissionCandidate,
  distNm: number,
  arrivalType: string,
) => {
  const { id, missionType, aircraftCategory } = offer;
  const references = missionReferenceCandidates(catalogue, aircraftCategory, missionType, distNm, arrivalType);
  const owned = fleet.filter(({ aircraft_id }) => references.some((type) => type.aircraft_id === aircraft_id));
  const chosen = selectMissionAircraft(owned, owned, references, assignedAircraftId, aircraftCategory, id);
  const type = pickAircraftTypeForOffer(references, chosen, id);
  const category = type?.category ?? aircraftCategory;
  const fare = calcReward(
    distNm,
    missionType,
    offer.variation,
    offer.loadFactor,
    category,
    type?.max_pax,
    type?.cargo_capacity_kg,
  );
  return resolveMissionBaseReward({ aircraftCategory }, fare, { now, category });
};

/** Returns how many milliseconds it takes to create each list of offers, when 16,000 airports are possible destinations. */
export const timeBoardOffers = (): number[] => {
  const reference = createReferenceQueries(path.join(import.meta.dirname, '../../DB'));
  const world = reference.airports.queryBounds({ minLat: -90, maxLat: 90, minLon: -180, maxLon: 180, zoom: 8 });
  const homes = ['KJFK', 'KOSH', 'EDWG'].flatMap((icao) => reference.airports.getByIcao(icao) ?? []);
  reference.close();
  const airports = world.filter((_, index) => index % 2 === 0).slice(0, 16_000);
  const byIcao = new Map(airports.map((airport) => [airport.icao, airport]));
  const fleet = catalogue
    .slice(0, 50)
    .map(({ aircraft_id, category }, id) => ({ id, aircraft_id, type: category, status: '대기중' as const }));

  const boards = homes.flatMap((airport) =>
    // Creates one list for each aircraft, because the search for destinations takes longer the farther an aircraft can fly.
    fleet.map(
      ({ id }): MissionBoardInput => ({
        airport,
        hubIcaos: [airport.icao],
        hub: airport,
        fleet,
        assignedAircraftId: id,
        catalogue,
        slotBonus: 16,
        dispatcher: { d05CargoBonus: 0.3, d06PaxBonus: 0.3, d09LoadFactorFloor: 0.9 },
        exclusions: new Set(),
        isMerge: false,
      }),
    ),
  );
  return boards.map((board) => {
    const { lat, lon } = board.airport;
    const startedAt = performance.now();
    const offers = createBoardOffers(board, airports, { now, rng: Math.random, pickCargoLabel: () => 'Cargo' }) ?? [];
    for (const offer of offers) {
      const arrival = byIcao.get(offer.arrival);
      if (arrival) priceOffer(board, offer, Math.round(haversineNm(lat, lon, arrival.lat, arrival.lon)), arrival.type);
    }
    return performance.now() - startedAt;
  });
};
