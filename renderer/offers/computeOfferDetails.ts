/** Computes what the details of an offer show: distance, load, suitable aircraft and expected pay. */
import { ferrySpeedKts, litresPerHour } from '../../rules/fleet/ferry.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { getEligibleAircraft } from '../../rules/missions/aircraftAndCrewEligibility.ts';
import { missionCargoKg, missionPassengerCount } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import type { Dispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import { getAircraftCategory } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import { isMissionDistanceAllowed } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import { canCarry, passengerMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { RewardPreviewInput } from '../../rules/missions/rewardPreview.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionOffer } from '../../rules/records/mission.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { resolveFlightCrew } from '../flight/flightCrew.ts';
import type { PlayerState } from '../state/playerStoreTypes.ts';
import { calcMissionTime } from './durationsAndLoads.ts';

export interface CompanyAndSimulatorAircraft {
  readonly player: Pick<PlayerState, 'aircraft' | 'assignedAircraftId' | 'currentAirportIcao' | 'level'>;
  readonly employees: readonly HiredEmployee[];
  readonly catalogue: readonly CatalogueAircraft[];
  /** The company's best dispatcher. Null when the player is too far from the hub to benefit. */
  readonly dispatcher: Dispatcher | null;
  /** The type of the aircraft in the simulator, if it fits the offer. The fuel cost is computed for this type. */
  readonly loadedType: CatalogueAircraft | null;
}

export interface RouteAirports {
  readonly dep: AirportWithRunways;
  readonly arr: AirportWithRunways;
}

/**
 * Returns the type of the aircraft that the player has boarded, and the company's aircraft type that the offer was made for. For
 * a check ride, returns neither.
 */
const findTypes = (offer: MissionOffer, { player, catalogue }: CompanyAndSimulatorAircraft) => {
  if (offer.isCheckRide) return {};
  const boarded = player.aircraft.find(({ id }) => id === player.assignedAircraftId);
  const find = (id: string | undefined) => catalogue.find(({ aircraft_id }) => aircraft_id === id);
  return { assigned: find(boarded?.aircraft_id), suitable: find(offer.assignedAircraft?.aircraft_id) };
};

/** Computes what the details of an offer show. `offer` must already contain the effects of the chosen coupons. */
export const describeOffer = (offer: ActiveMission, { dep, arr }: RouteAirports, company: CompanyAndSimulatorAircraft) => {
  const { missionType, loadFactor = 0.85, maxPax = null, cargoCapKg = null } = offer;
  const { catalogue, player, dispatcher, loadedType } = company;
  const missionClass = offer.resolvedCategory ?? getAircraftCategory(offer.aircraftCategory);
  const distNm = Math.round(distanceNm(dep, arr));
  const { assigned, suitable } = findTypes(offer, company);

  const needs = {
    distanceNm: distNm,
    missionClass,
    missionType,
    referenceAircraftId: offer.assignedAircraft?.aircraft_id ?? null,
    requiredCargoKg: missionCargoKg(cargoCapKg, loadFactor),
    requiredPax: missionPassengerCount(maxPax, loadFactor),
  };
  const eligible = getEligibleAircraft(needs, catalogue, player.aircraft, player.currentAirportIcao);
  const requiredTypes = catalogue.filter(
    (type) =>
      type.short_name &&
      getAircraftCategory(type.category, type.engine_count) === missionClass &&
      isMissionDistanceAllowed(distNm, type.mission_dist_min_nm, type.range_nm) &&
      canCarry(type, missionType),
  );

  const crew = resolveFlightCrew({ ...offer, selectedAircraftId: player.assignedAircraftId ?? 0 }, company.employees);
  const preview: RewardPreviewInput = {
    mission: offer,
    distanceNm: distNm,
    departure: dep,
    arrival: arr,
    dispatcher,
    playerLevel: player.level,
    type: {
      category: offer.rewardCategory ?? missionClass,
      maxPax,
      cargoCapKg,
      premiumMultiplier: offer.premiumRewardMultiplier ?? 1,
    },
    ...crew,
    litresPerHour: litresPerHour(loadedType?.fuel_burn_lph ?? offer.fuelBurnLph, missionClass),
    cruiseKts: ferrySpeedKts(loadedType?.cruise_speed_kts ?? offer.cruiseSpeedKts, missionClass),
    mtowLbs: assigned?.mtow_lbs ?? null,
  };
  return {
    distNm,
    missionClass,
    needs,
    preview,
    crew,
    assigned,
    suitable,
    minutes: calcMissionTime(distNm, missionClass, offer.cruiseSpeedKts),
    isForPassengers: passengerMissionTypes.includes(missionType),
    /**
     * The company's aircraft types that can fly the offer, each listed once. `isHere` tells whether the company has one of that
     * type at the player's airport.
     */
    eligibleTypes: [...new Set(eligible.map(({ short_name }) => short_name))].map((shortName) => ({
      shortName,
      isHere: eligible.some(({ short_name, atAirport }) => short_name === shortName && atAirport),
    })),
    /** The aircraft types that the company could buy for the offer. Empty when the company already has a suitable aircraft. */
    requiredTypes: eligible.length > 0 ? [] : [...new Set(requiredTypes.map(({ short_name }) => short_name))],
  };
};

export type OfferDetails = ReturnType<typeof describeOffer>;
