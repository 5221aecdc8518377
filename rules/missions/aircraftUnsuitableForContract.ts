/**
 * Checks whether an aircraft can fly a competitive contract. The board and its buttons show the result, but the game server
 * decides who gets the contract.
 */
import { isWornOut } from '../fleet/aircraftLifetimeAndSellPrice.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';
import type { CompetitiveContract } from '../records/competitiveContracts.ts';
import type { ContractAircraftClass } from '../records/mission.ts';
import { COMPETITIVE_CATEGORY } from './baseRewardByAircraftCategory.ts';
import { airportType } from './competitiveContractBoard.ts';
import { canOperateAtAirport } from './missionAirportsByAircraftClass.ts';
import { isMissionDistanceAllowed } from './missionDistanceAndSearchArea.ts';
import { hasCargoCapacity, hasPassengerCapacity } from './passengerAndCargoCapacity.ts';

/** Why an aircraft can't fly a contract. "unavailable" concerns the aircraft itself, and the other reasons concern its type. */
type IneligibleReason = 'unavailable' | 'class' | 'range' | 'capacity' | 'airport';

type Candidate = Pick<
  OwnedAircraftRow,
  'id' | 'server_instance_id' | 'status' | 'transit_to_icao' | 'ai_status' | 'remaining_life_hours'
>;

/**
 * Returns "unavailable" if the aircraft can't fly now. `activeAiAircraftIds` holds the local ids of aircraft on autonomous
 * missions.
 */
const localAvailabilityReason = (aircraft: Candidate, activeAiAircraftIds: ReadonlySet<number>): 'unavailable' | null =>
  aircraft.server_instance_id &&
  aircraft.status === '대기중' &&
  !aircraft.transit_to_icao &&
  aircraft.ai_status !== 'GROUNDED' &&
  !isWornOut(aircraft) &&
  !activeAiAircraftIds.has(aircraft.id)
    ? null
    : 'unavailable';

const airlinersForMediumAirports = ['AL002', 'AL003', 'AL011'];

/** Whether this aircraft type can fly contracts from or to an airport of `airportType`. Ordinary missions are less strict. */
const canOperateCompetitiveAirport = (
  type: Pick<CatalogueAircraft, 'aircraft_id' | 'category' | 'allowed_airport_types'>,
  airportType: AirportType,
): boolean => {
  if (!canOperateAtAirport(type.allowed_airport_types, airportType)) return false;
  if (airportType === 'small_airport') {
    return type.category === 'Turboprop' || type.category === 'Multi Piston' || type.aircraft_id === 'JT001';
  }
  return (
    airportType !== 'medium_airport' || type.category !== 'Airliner' || airlinersForMediumAirports.includes(type.aircraft_id)
  );
};

export interface ContractRequirements {
  readonly requiredClass: ContractAircraftClass;
  readonly missionType: CompetitiveContract['mission_type'];
  readonly requiredPax: number | null;
  readonly requiredCargoKg: number | null;
  readonly distanceNm: number;
  /** Null when the airport's type isn't known. In that case, no aircraft can fly the contract. */
  readonly depAirportType: AirportType | null;
  readonly arrAirportType: AirportType | null;
}

/**
 * Returns what the contract asks of an aircraft. The types of the two airports come from the contract, unless the caller passes
 * them.
 */
export const contractRequirementsOf = (
  contract: CompetitiveContract,
  departureType: unknown = contract.dep_airport.type,
  arrivalType: unknown = contract.arr_airport.type,
): ContractRequirements => ({
  requiredClass: contract.required_class,
  missionType: contract.mission_type,
  requiredPax: contract.required_pax,
  requiredCargoKg: contract.required_cargo_kg,
  distanceNm: contract.distance_nm,
  depAirportType: airportType(departureType),
  arrAirportType: airportType(arrivalType),
});

const canCarryLoad = (type: CatalogueAircraft, { missionType, requiredPax, requiredCargoKg }: ContractRequirements): boolean =>
  missionType === 'Cargo'
    ? hasCargoCapacity(type) && (type.cargo_capacity_kg ?? 0) >= (requiredCargoKg ?? 0)
    : hasPassengerCapacity(type) &&
      (type.max_pax ?? 0) >= (requiredPax ?? 0) &&
      (missionType !== 'VIP' || Boolean(type.vip_eligible));

/** Returns why this aircraft type can't fly the contract, or null when it can. */
export const competitiveEligibilityReason = (
  contract: ContractRequirements & { readonly aircraft: CatalogueAircraft },
): Exclude<IneligibleReason, 'unavailable'> | null => {
  const { aircraft: type, depAirportType, arrAirportType } = contract;
  if (type.category !== COMPETITIVE_CATEGORY[contract.requiredClass]) return 'class';
  if (!isMissionDistanceAllowed(contract.distanceNm, type.mission_dist_min_nm, type.range_nm)) return 'range';
  if (!canCarryLoad(type, contract)) return 'capacity';
  const ends = [depAirportType, arrAirportType];
  return ends.every((end) => end && canOperateCompetitiveAirport(type, end)) ? null : 'airport';
};

export const competitiveCandidateEligibilityReason = ({
  ownedAircraft,
  activeAiAircraftIds,
  aircraft,
  ...contract
}: ContractRequirements & {
  readonly ownedAircraft: Candidate;
  readonly activeAiAircraftIds: ReadonlySet<number>;
  /** The type of `ownedAircraft` in the catalogue, if known. */
  readonly aircraft: CatalogueAircraft | null | undefined;
}): IneligibleReason | null =>
  aircraft
    ? (localAvailabilityReason(ownedAircraft, activeAiAircraftIds) ?? competitiveEligibilityReason({ ...contract, aircraft }))
    : 'unavailable';
