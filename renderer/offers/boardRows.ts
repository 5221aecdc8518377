/** Makes the rows of the board: each offer with its airport, its distance, its pay and the time that it has left. */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { litresPerHour } from '../../rules/fleet/ferry.ts';
import { calcBearing, distanceNm } from '../../rules/flight/greatCircle.ts';
import {
  missionReferenceCandidates,
  pickAircraftTypeForOffer,
  selectMissionAircraft,
} from '../../rules/missions/aircraftChoiceForOffer.ts';
import { calcReward, resolveMissionBaseReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { isOfferVisible, secondsUntilOfferExpires } from '../../rules/missions/boardRefresh.ts';
import { getAircraftCategory } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { MissionAircraftClass, MissionCandidate, MissionOffer } from '../../rules/records/mission.ts';
import type { ComputerClockMs, ServerMs } from '../../rules/times.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { fill, t } from '../texts/texts.ts';

interface Company {
  readonly catalogue: readonly CatalogueAircraft[];
  readonly fleet: readonly OwnedAircraft[];
  readonly assignedAircraftId: number | null;
}

const DIR8 = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'] as const;

export const bearingToDir = (degrees: number): (typeof DIR8)[number] => DIR8[Math.round(degrees / 45) % 8] ?? 'N';

interface BoardOfferRow {
  readonly offer: MissionOffer & { readonly resolvedCategory: MissionAircraftClass; readonly listedReward: number };
  readonly arr: AirportWithRunways;
  readonly distNm: number;
  readonly bearing: number;
}

/**
 * Makes the board's row for an offer, or returns null when no aircraft type can fly it. The server signs the offer only when the
 * player accepts it.
 */
const makeRow = (
  candidate: MissionCandidate,
  dep: AirportWithRunways,
  arr: AirportWithRunways,
  { catalogue, fleet, assignedAircraftId }: Company,
  now: ServerMs,
): BoardOfferRow | null => {
  const { id, missionType, variation, loadFactor } = candidate;
  const category = getAircraftCategory(candidate.aircraftCategory);
  const distNm = Math.round(distanceNm(dep, arr));
  const references = missionReferenceCandidates(catalogue, category, missionType, distNm, arr.type);
  const suitable = fleet.filter(({ aircraft_id }) => references.some((type) => type.aircraft_id === aircraft_id));
  const available = suitable.filter(({ status }) => status !== '정비중');
  const assignedAircraft = selectMissionAircraft(suitable, available, references, assignedAircraftId, category, id);
  const type = pickAircraftTypeForOffer(references, assignedAircraft, id);
  if (!type) return null;

  // Only the compiler needs the check for military types and drones, because they never fly missions.
  const rewardCategory = type.category === 'Military' || type.category === 'Drone' ? category : type.category;
  const fare = calcReward(distNm, missionType, variation, loadFactor, rewardCategory, type.max_pax, type.cargo_capacity_kg);
  const offer = {
    ...candidate,
    title: `${msfsAirportCode(dep.icao)} → ${msfsAirportCode(arr.icao)}`,
    description: fill(t('mls_flight_to'), { icao: msfsAirportCode(arr.icao) }),
    reward: 0,
    aircraftCategory: category,
    resolvedCategory: category,
    rewardCategory,
    cruiseSpeedKts: type.cruise_speed_kts,
    assignedAircraft: assignedAircraft && { id: assignedAircraft.id, aircraft_id: assignedAircraft.aircraft_id },
    maxPax: type.max_pax,
    cargoCapKg: type.cargo_capacity_kg,
    fuelBurnLph: litresPerHour(type.fuel_burn_lph, category),
    premiumRewardMultiplier: type.premium_reward_multiplier ?? 1,
  };
  const listedReward = resolveMissionBaseReward(offer, fare, { now, category: rewardCategory });
  return { offer: { ...offer, listedReward }, arr, distNm, bearing: calcBearing(dep, arr) };
};

/** Leaves out offers whose airports aren't loaded yet, and those that no aircraft type can fly. */
export const makeBoardRows = (
  candidates: readonly MissionCandidate[],
  airports: Readonly<Record<string, AirportWithRunways | null>>,
  company: Company,
  now: ServerMs,
): readonly BoardOfferRow[] =>
  candidates.flatMap((candidate) => {
    const dep = airports[candidate.departure];
    const arr = airports[candidate.arrival];
    return (dep && arr && makeRow(candidate, dep, arr, company, now)) ?? [];
  });

export interface OfferRowWithTimeLeft extends BoardOfferRow {
  /** The seconds until the offer expires. */
  readonly remainSec: number;
}

/** Returns the rows that are shown now. New offers appear one after the other, and disappear when they expire. */
export const pickVisibleRows = (
  rows: readonly BoardOfferRow[],
  generatedAt: string,
  now: ComputerClockMs,
): OfferRowWithTimeLeft[] =>
  rows
    .filter(({ offer }) => isOfferVisible(offer, generatedAt, { now }))
    .map((row) => ({ ...row, remainSec: secondsUntilOfferExpires(row.offer, generatedAt, { now }) }));
