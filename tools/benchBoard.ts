/** How long the player waits for the offers of an airport. */
import { haversineNm } from '../rules/flight/greatCircle.ts';
import { type BoardInput, drawBoard } from '../rules/missions/board.ts';
import type { BoardAirport } from '../rules/missions/boardSelection.ts';
import { missionReferenceCandidates, pickReferenceAircraft, selectMissionAircraft } from '../rules/missions/references.ts';
import { calcReward, resolveMissionBaseReward } from '../rules/missions/reward.ts';
import type { MissionCandidate } from '../rules/records/mission.ts';
import { aircraft as catalogue } from './data/aircraft.ts';

const now = Date.parse('2026-11-01T12:00:00Z');

/** The same numbers in every run. */
const seeded = (seed: number): (() => number) => {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
    return state / 2 ** 32;
  };
};

const sizes = ['large_airport', 'medium_airport', 'small_airport'] as const;

const inventAirports = (count: number, rng: () => number): BoardAirport[] =>
  Array.from({ length: count }, (_, index) => ({
    icao: `X${index}`,
    type: sizes[Math.floor(3 * rng() ** 0.2)] ?? 'small_airport',
    lat: 120 * rng() - 55,
    lon: 360 * rng() - 180,
    iso_country: 'XX',
  }));

/** The offers as the board lists them: each with the aircraft that it is priced by. */
const priceOffer = (
  { fleet, assignedAircraftId }: BoardInput,
  offer: MissionCandidate,
  distNm: number,
  arrivalType: string,
): number => {
  const { id, missionType, aircraftCategory } = offer;
  const references = missionReferenceCandidates(catalogue, aircraftCategory, missionType, distNm, arrivalType);
  const owned = fleet.filter(({ aircraft_id }) => references.some((type) => type.aircraft_id === aircraft_id));
  const chosen = selectMissionAircraft(owned, owned, references, assignedAircraftId, aircraftCategory, id);
  const type = pickReferenceAircraft(references, chosen, id);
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

/** Milliseconds for each board that was drawn. */
export const timeBoards = (): number[] => {
  const rng = seeded(1);
  const airports = inventAirports(16_000, rng);
  const byIcao = new Map(airports.map((airport) => [airport.icao, airport]));
  const fleet = Array.from({ length: 50 }, (_, index) => {
    const type = catalogue[index % catalogue.length];
    return { id: index, aircraft_id: type?.aircraft_id ?? '', type: type?.category ?? '', status: '대기중' as const };
  });

  return Array.from({ length: 90 }, (_, round) => {
    const airport = airports.find(({ type }) => type === sizes[round % sizes.length]);
    if (!airport) throw new Error('NO_AIRPORT');
    const board: BoardInput = {
      airport,
      hubIcaos: [airport.icao],
      hub: airport,
      fleet,
      // Every type has its turn, with far and near destinations.
      assignedAircraftId: round % fleet.length,
      catalogue,
      slotBonus: 16,
      dispatcher: { d05CargoBonus: 0.3, d06PaxBonus: 0.3, d09LoadFactorFloor: 0.9 },
      exclusions: new Set(),
      isMerge: false,
    };
    const startedAt = performance.now();
    const offers = drawBoard(board, airports, { now, rng, pickCargoLabel: () => 'Cargo' }) ?? [];
    const rewards = offers.map((offer) => {
      const arrival = byIcao.get(offer.arrival);
      if (!arrival) throw new Error('NO_AIRPORT');
      const distNm = Math.round(haversineNm(airport.lat, airport.lon, arrival.lat, arrival.lon));
      return priceOffer(board, offer, distNm, arrival.type);
    });
    const duration = performance.now() - startedAt;
    if (!rewards.length || !rewards.every((reward) => reward > 0)) throw new Error('NO_OFFERS');
    return duration;
  });
};
