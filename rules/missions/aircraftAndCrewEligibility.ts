/** Checks whether an aircraft and its crew can take an offer. */
import { msfsAirportCode } from '../airports/airportCodesInSaveAndSimulator.ts';
import type { PlaceholderValues } from '../fill.ts';
import { isDispatchCrewLocked } from '../fleet/aircraftStateAndDispatchChecks.ts';
import { getEffectiveCategory, isSameMatchGroup } from '../fleet/categoryForMissionsAndPilotRatings.ts';
import { calculateRelocationCost } from '../fleet/ferry.ts';
import { isLeaseTermExpired } from '../fleet/lease.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import type { AiMissionRow } from '../records/autonomousMissions.ts';
import type { MissionAircraftClass, MissionPhase, MissionType } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { isAircraftCrewLocked, lacksCopilot } from '../staff/aircraftAndCrewAvailability.ts';
import type { ServerMs } from '../times.ts';
import { isMissionDistanceAllowed, missionMaxDistanceNm } from './missionDistanceAndSearchArea.ts';
import { withGeneralMissionPolicy } from './missionDistanceRulesByAircraft.ts';
import { canCarry, cargoMissionTypes, passengerMissionTypes } from './passengerAndCargoCapacity.ts';

type AiMissions = readonly Pick<AiMissionRow, 'aircraft_own_id' | 'status'>[];

export const isAircraftAiLocked = (aircraftId: number, aiMissions: AiMissions): boolean =>
  aiMissions.some(({ aircraft_own_id, status }) => aircraft_own_id === aircraftId && status === 'ACTIVE');

export const employeePositionIcao = (employee: Pick<HiredEmployee, 'location_icao' | 'assigned_icao'>): string | null =>
  employee.location_icao || employee.assigned_icao;

export type CrewAssignmentCheckResult =
  /** `relocationCost` is set when the person has to travel to the aircraft first. */
  | { readonly allowed: true; readonly relocationCost?: number }
  | {
      readonly allowed: false;
      readonly reason: 'ON_AIR' | 'NOT_ARRIVED' | 'GROUNDED' | 'LOCATION_MISMATCH' | 'INSUFFICIENT_FUNDS';
      readonly relocationCost?: number;
    };

interface AssignmentContext {
  readonly activeMission: Parameters<typeof isAircraftCrewLocked>[1];
  readonly missionPhase: MissionPhase;
  readonly aiMissions: AiMissions;
  /** The distance from the person to the aircraft. Null when one of the two airports isn't known. */
  readonly distanceNm: number | null;
  readonly balance: number;
}

/**
 * Whether an employee or the player can be assigned to the aircraft. A person whose airport isn't known counts as being at the
 * aircraft.
 */
export const canAssignEmployee = (
  personIcao: string | null,
  aircraft: Pick<OwnedAircraftRow, 'id' | 'ai_status' | 'dispatch_countdown_until' | 'parked_icao'>,
  { activeMission, missionPhase, aiMissions, distanceNm, balance }: AssignmentContext,
): CrewAssignmentCheckResult => {
  const isOnAir =
    isAircraftAiLocked(aircraft.id, aiMissions) ||
    isAircraftCrewLocked(aircraft.id, activeMission, missionPhase) ||
    aircraft.ai_status === 'ON_MISSION_AI' ||
    isDispatchCrewLocked(aircraft);
  if (isOnAir) return { allowed: false, reason: 'ON_AIR' };
  if (aircraft.ai_status === 'TRANSIT') return { allowed: false, reason: 'NOT_ARRIVED' };
  if (aircraft.ai_status === 'GROUNDED') return { allowed: false, reason: 'GROUNDED' };
  if (!personIcao || personIcao === aircraft.parked_icao) return { allowed: true };
  if (distanceNm === null) return { allowed: false, reason: 'LOCATION_MISMATCH' };
  const relocationCost = calculateRelocationCost(distanceNm);
  return balance < relocationCost
    ? { allowed: false, reason: 'INSUFFICIENT_FUNDS', relocationCost }
    : { allowed: true, relocationCost };
};

interface OfferNeeds {
  readonly distanceNm: number | null;
  readonly missionClass: MissionAircraftClass;
  readonly missionType: MissionType;
  /** The aircraft type that the offer was generated for. */
  readonly referenceAircraftId: string | null;
  readonly requiredCargoKg: number;
  readonly requiredPax: number;
}

type Parked = Pick<OwnedAircraftRow, 'id' | 'aircraft_id' | 'registration' | 'parked_icao'>;

/**
 * Returns the company's aircraft that can fly the offer, those at the player's airport first. The distance limits in `catalogue`
 * count, not those of `withGeneralMissionPolicy`.
 */
export const getEligibleAircraft = (
  offer: OfferNeeds,
  catalogue: readonly CatalogueAircraft[],
  fleet: readonly Parked[],
  currentAirport: string,
) => {
  const { distanceNm, missionType } = offer;
  if (distanceNm === null) return [];
  const reference = catalogue.find(({ aircraft_id }) => aircraft_id === offer.referenceAircraftId);
  const isAlike = ({ category, engine_count, engine_type }: CatalogueAircraft): boolean =>
    reference
      ? isSameMatchGroup(category, engine_count, engine_type, reference.category, reference.engine_count, reference.engine_type)
      : getEffectiveCategory(category, engine_count) === offer.missionClass;
  const isEligible = (type: CatalogueAircraft): boolean =>
    isAlike(type) &&
    isMissionDistanceAllowed(distanceNm, type.mission_dist_min_nm, type.range_nm) &&
    Boolean(type.short_name) &&
    canCarry(type, missionType) &&
    (!passengerMissionTypes.includes(missionType) || (type.max_pax ?? 0) >= offer.requiredPax) &&
    (!cargoMissionTypes.includes(missionType) || (type.cargo_capacity_kg ?? 0) >= offer.requiredCargoKg);

  const eligibleTypes = new Map(catalogue.filter(isEligible).map((type) => [type.aircraft_id, type]));
  return fleet
    .flatMap(({ id, aircraft_id, registration, parked_icao }) => {
      const type = eligibleTypes.get(aircraft_id);
      if (!type) return [];
      const { short_name, display_name, range_nm } = type;
      const atAirport = parked_icao === currentAirport;
      return { ownedId: id, aircraft_id, short_name, display_name, registration, range_nm, parked_icao, atAirport };
    })
    .sort((a, b) => Number(b.atAirport) - Number(a.atAirport));
};

/** A text for the player, often a refusal: its key, and the values for its placeholders. The screen formats the numbers. */
export interface TextKeyWithValues<TextKey extends string> {
  readonly textKey: TextKey;
  readonly values?: PlaceholderValues;
}

type AcceptanceRefusal = TextKeyWithValues<
  | 'miss_err_not_at_departure'
  | 'miss_err_no_aircraft_detail'
  | 'miss_err_aircraft_nf'
  | 'mkt_lease_expired'
  | 'miss_err_category'
  | 'miss_err_checking'
  | 'miss_err_on_air'
  | 'miss_err_grounded'
  | 'miss_err_not_here'
  | 'miss_err_maintenance'
  | 'miss_err_no_copilot'
  | 'miss_err_min_distance'
  | 'miss_err_range'
  | 'cmp_reason_range'
  | 'miss_err_no_pax'
  | 'miss_err_no_cargo'
  | 'mds_err_ac_ineligible'
>;

interface Acceptance {
  readonly missionClass: MissionAircraftClass;
  readonly missionType: MissionType;
  readonly distanceNm: number | null;
  readonly departure: string;
  readonly currentAirport: string | null;
  readonly assignedAircraftId: number | null;
  /** The aircraft for which the offer's load and pay were computed. */
  readonly madeForId: number | null;
  /** Whether the player can be assigned to the aircraft. Null while this is still being checked. */
  readonly assignment: CrewAssignmentCheckResult | null;
}

type Flown = Pick<OwnedAircraftRow, 'id' | 'aircraft_id' | 'type' | 'lease_due_at' | 'parked_icao' | 'status' | 'crew_required'>;
type Pilot = Pick<HiredEmployee, 'role' | 'pilot_slot' | 'assigned_aircraft_id'>;

/** Returns the first reason why the player can't accept an ordinary offer of the board, or null when there is no reason. */
export const checkAcceptance = (
  offer: Acceptance,
  fleet: readonly Flown[],
  catalogue: readonly CatalogueAircraft[],
  employees: readonly Pilot[],
  { now }: { readonly now: ServerMs },
): AcceptanceRefusal | null => {
  const { departure, assignedAircraftId, assignment, missionClass } = offer;
  if (departure !== offer.currentAirport) {
    return { textKey: 'miss_err_not_at_departure', values: { icao: msfsAirportCode(departure) } };
  }
  if (assignedAircraftId === null) return { textKey: 'miss_err_no_aircraft_detail' };
  const aircraft = fleet.find(({ id }) => id === assignedAircraftId);
  if (!aircraft) return { textKey: 'miss_err_aircraft_nf' };
  if (isLeaseTermExpired(aircraft, now)) return { textKey: 'mkt_lease_expired' };

  const row = catalogue.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id);
  const aircraftClass = getEffectiveCategory(row?.category ?? aircraft.type, row?.engine_count ?? 1);
  if (aircraftClass !== missionClass) return { textKey: 'miss_err_category', values: { a: aircraftClass, b: missionClass } };

  if (!assignment) return { textKey: 'miss_err_checking' };
  if (!assignment.allowed && assignment.reason === 'ON_AIR') return { textKey: 'miss_err_on_air' };
  if (!assignment.allowed && assignment.reason === 'GROUNDED') return { textKey: 'miss_err_grounded' };
  // A cost means that the player isn't where the aircraft is, and would have to travel there.
  if (!assignment.allowed || assignment.relocationCost !== undefined) {
    return { textKey: 'miss_err_not_here', values: { icao: msfsAirportCode(aircraft.parked_icao || '—') } };
  }
  if (aircraft.status === '정비중') return { textKey: 'miss_err_maintenance' };
  if (lacksCopilot(aircraft, employees)) return { textKey: 'miss_err_no_copilot' };
  const refusal = row ? checkType(withGeneralMissionPolicy(row), offer) : null;
  // If the offer was computed for another aircraft, the player's aircraft isn't suitable, and couldn't complete the mission.
  return refusal ?? (offer.madeForId === aircraft.id ? null : { textKey: 'mds_err_ac_ineligible' });
};

const checkType = (type: CatalogueAircraft, { distanceNm: dist, missionType }: Acceptance): AcceptanceRefusal | null => {
  const { mission_dist_min_nm: min, range_nm } = type;
  if (dist !== null && !isMissionDistanceAllowed(dist, min, range_nm)) {
    if (min !== null && dist < min) return { textKey: 'miss_err_min_distance', values: { dist, min } };
    const max = range_nm === null ? Number.POSITIVE_INFINITY : missionMaxDistanceNm(range_nm);
    return dist > max ? { textKey: 'miss_err_range', values: { dist, max } } : { textKey: 'cmp_reason_range' };
  }
  if (canCarry(type, missionType)) return null;
  return { textKey: passengerMissionTypes.includes(missionType) ? 'miss_err_no_pax' : 'miss_err_no_cargo' };
};
