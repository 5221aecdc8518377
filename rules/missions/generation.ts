/** Creates mission offers. They are unsigned: the game server signs the one that the player accepts. */
import { haversineNm } from '../flight/greatCircle.ts';
import type { Airport } from '../records/airports.ts';
import type { MissionAircraftClass, MissionCandidate } from '../records/mission.ts';
import { rollMissionLoadFactor } from './loadFactorWithMinimumFromDispatcher.ts';
import {
  CATEGORY_ALLOWED_TYPES,
  CATEGORY_DISTANCE,
  isMissionDestinationAllowed,
  operableAirportTypes,
} from './missionAirportsByAircraftClass.ts';
import { missionMaxDistanceNm, targetDistance } from './missionDistanceAndSearchArea.ts';
import type { DistanceProfile } from './missionDistanceRulesByAircraft.ts';

type Weights = readonly (readonly [type: 'Cargo' | 'PAX' | 'VIP', weight: number])[];

const WEIGHTS_AIRLINER: Weights = [
  ['Cargo', 50],
  ['PAX', 50],
];
const WEIGHTS_VIP: Weights = [
  ['Cargo', 32],
  ['PAX', 33],
  ['VIP', 35],
];
const WEIGHTS_NORMAL: Weights = [
  ['Cargo', 55],
  ['PAX', 45],
];

interface TypeRules {
  readonly canPax: boolean;
  readonly canCargo: boolean;
  readonly vipEligible: boolean;
  /** The fractions by which a dispatcher makes offers of cargo and of passengers more likely. */
  readonly d05CargoBonus: number;
  readonly d06PaxBonus: number;
}

/** Returns a random mission type, or null when the aircraft can carry neither passengers nor cargo. */
export const pickMissionCandidateType = (
  rules: TypeRules & { readonly category: MissionAircraftClass },
  rng: () => number,
): 'Cargo' | 'PAX' | 'VIP' | null => {
  const weights = rules.category === 'Airliner' ? WEIGHTS_AIRLINER : rules.vipEligible ? WEIGHTS_VIP : WEIGHTS_NORMAL;
  const pool = weights
    .filter(([type]) => (type === 'Cargo' ? rules.canCargo : rules.canPax))
    .map(([type, weight]) => ({ type, weight: weight * (1 + (type === 'Cargo' ? rules.d05CargoBonus : rules.d06PaxBonus)) }));
  if (!pool.length) return null;
  let rest = rng() * pool.reduce((sum, { weight }) => sum + weight, 0);
  const picked = pool.find(({ weight }) => {
    rest -= weight;
    return rest <= 0;
  });
  return (picked ?? pool[0])?.type ?? null;
};

/** The functions that provide random numbers and texts. */
export interface OfferRandomSources {
  readonly rng: () => number;
  /** Returns what a cargo offer of this class carries, in the player's language. Calls `rng` once. */
  readonly pickCargoLabel: (missionClass: MissionAircraftClass, rng: () => number) => string;
}

export interface MissionCandidateRules extends TypeRules {
  /** The lowest load factor that a dispatcher guarantees, or 0 without a guarantee. */
  readonly d09LoadFactorFloor: number;
}

interface CandidateInput {
  readonly id: string;
  readonly departure: string;
  readonly arrival: string;
  readonly category: MissionAircraftClass;
  readonly rules: MissionCandidateRules;
  readonly appearOffsetMin?: number;
  readonly durationOffsetMin?: number;
}

export const rollRewardVariation = (rng: () => number): number => 0.875 + rng() * 0.25;

const createMissionCandidate = (input: CandidateInput, { rng, pickCargoLabel }: OfferRandomSources): MissionCandidate | null => {
  const { id, departure, arrival, category, rules, appearOffsetMin = 0, durationOffsetMin = 0 } = input;
  const missionType = pickMissionCandidateType({ ...rules, category }, rng);
  if (!missionType) return null;
  const cargoLabel = missionType === 'Cargo' ? pickCargoLabel(category, rng) : '';
  return {
    id,
    departure,
    arrival,
    missionType,
    aircraftCategory: category,
    loadFactor: rollMissionLoadFactor(missionType, rules.d09LoadFactorFloor, rng),
    variation: rollRewardVariation(rng),
    appearOffsetMin,
    durationOffsetMin,
    ...(cargoLabel && { cargoLabel }),
  };
};

type MissionAirport = Pick<Airport, 'icao' | 'type' | 'lat' | 'lon'>;

/** Removes and returns the place whose distance is closest to the target. Of several equally close places, the first is taken. */
export const takePlaceNearTargetDistance = <Place extends { readonly distNm: number }>(
  places: Place[],
  targetNm: number,
): Place | undefined => {
  let nearest = 0;
  let smallestGap = Number.POSITIVE_INFINITY;
  places.forEach(({ distNm }, place) => {
    const gap = Math.abs(distNm - targetNm);
    if (gap < smallestGap) {
      nearest = place;
      smallestGap = gap;
    }
  });
  return places.splice(nearest, 1)[0];
};

export interface MissionBatchInput {
  readonly idPrefix: string;
  readonly departure: MissionAirport;
  readonly airports: readonly MissionAirport[];
  readonly category: MissionAircraftClass;
  /** The sizes of airports that the aircraft can use. If absent, the airport types for its class apply. */
  readonly allowedAirportTypes?: string | null;
  readonly hubIcao: string | null;
  readonly distMinNm?: number | null;
  readonly rangeNm?: number | null;
  readonly profile: DistanceProfile;
  readonly rules: MissionCandidateRules;
  readonly count: number;
}

/** Creates up to `count` offers, and at most one for each airport. */
export const generatePerAircraftMissionCandidates = (
  input: MissionBatchInput,
  sources: OfferRandomSources,
): MissionCandidate[] => {
  const { departure, category, allowedAirportTypes, rules } = input;
  const min = input.distMinNm ?? CATEGORY_DISTANCE[category].min;
  const max = typeof input.rangeNm === 'number' ? missionMaxDistanceNm(input.rangeNm) : CATEGORY_DISTANCE[category].max;
  const airportTypes =
    allowedAirportTypes === undefined ? CATEGORY_ALLOWED_TYPES[category] : operableAirportTypes(allowedAirportTypes);

  const pool = input.airports
    .filter((to) => to.icao !== departure.icao && airportTypes.includes(to.type))
    .filter((to) => isMissionDestinationAllowed(category, to, input.hubIcao))
    .map(({ icao, lat, lon }) => ({ icao, distNm: Math.round(haversineNm(departure.lat, departure.lon, lat, lon)) }))
    .filter(({ distNm }) => min <= distNm && distNm <= max);

  const candidates: MissionCandidate[] = [];
  for (let draw = 0; draw < input.count && pool.length; draw += 1) {
    const arrival = takePlaceNearTargetDistance(pool, targetDistance(min, max, input.profile, sources.rng))?.icao;
    if (!arrival) continue;
    const id = `${input.idPrefix}-${arrival}-${draw}`;
    const candidate = createMissionCandidate({ id, departure: departure.icao, arrival, category, rules }, sources);
    if (candidate) candidates.push(candidate);
  }
  return candidates;
};
