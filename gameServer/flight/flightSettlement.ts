/** Pays a landed flight when the player collects the pay, and updates experience, wear and locations. */
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import { calcMaintenanceRemaining, maintenanceIntervalFactor } from '../../rules/fleet/maintenanceInterval.ts';
import { addHardLandingToUsedHours } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { wearAfterFlight } from '../../rules/flight/aircraftWear.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import type { CompletedFlight, LeaseReturnFields } from '../../rules/records/server/missionCalls.ts';
import { removePaidContract } from '../contracts/claimedContract.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { endLeaseAfterFlight } from '../fleet/leases.ts';
import { addItems } from '../inventory.ts';
import { addMilesForFlightTime, gainXp } from '../playerExperienceAndMiles.ts';
import type { Aircraft } from '../playerGameState.ts';
import { Refusal, refuseIfMissing } from '../refusals.ts';
import { getEmployeeProgress, type StaffMember, staffOf, storeEmployeeProgress } from '../staff/staffMembers.ts';
import { releaseReservedAircraft } from './acceptOrAbandonMission.ts';
import { calculateExperienceAndReputation } from './flightExperienceAndReputation.ts';
import { type FlightPrice, hasArrived } from './flightPrice.ts';
import { type FlightOutcome, type Offer, offerStoreOf } from './offers.ts';

const moveTo = ({ game }: EndpointContext, aircraft: Aircraft, crew: readonly string[], icao: string): void => {
  aircraft.location_icao = icao;
  if (game.company.hub?.icao === icao) aircraft.hub_visited_ever = 1;
  game.company.current_airport_icao = icao;
  if (!game.visitedAirports.includes(icao)) game.visitedAirports.push(icao);
  for (const employee of game.employees) if (crew.includes(employee.instance_id)) employee.location_icao = icao;
};

const wearDown = (
  { game, reference }: EndpointContext,
  aircraft: Aircraft,
  offer: Offer,
  price: FlightPrice,
  crew: readonly StaffMember[],
): void => {
  const category = reference.aircraft.getById(aircraft.aircraft_type_id)?.category;
  if (!category || category === 'Military' || category === 'Drone') return;
  const { hub } = game.company;
  const staff = staffOf(game, reference);
  const intervalFactorAt = (parked_icao: string) => maintenanceIntervalFactor({ category, parked_icao }, staff, hub?.icao);
  const worn = wearAfterFlight(
    { ...aircraft, category, last_maintenance_at: aircraft.last_maintenance_hobbs?.toFixed(2) ?? null },
    {
      distanceNm: offer.distance_nm * (price.flown ?? 1),
      cruiseSpeedKts: price.cruise_speed_kts,
      p08: sumCrewSkill(crew, 'P08'),
      // The hangar shows the same interval before the departure.
      intervalFactor: intervalFactorAt(offer.dep_icao),
    },
  );
  aircraft.hobbs_hours = worn.hobbs_hours;
  aircraft.remaining_life_hours = worn.remaining_life_hours ?? aircraft.remaining_life_hours;

  const { hobbs_hours, last_maintenance_hobbs } = aircraft;
  // After a crash landing, the aircraft is due for maintenance even at the hub, where mechanics can extend the interval.
  const hubFactor = intervalFactorAt(hub?.icao ?? '');
  const { usedH, intervalH } = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_hobbs, hubFactor);
  const used = addHardLandingToUsedHours(usedH, intervalH, price.landing_grade);
  // The player's save keeps hundredths. Rounding up could hide that the aircraft is due for maintenance.
  if (used > usedH) aircraft.last_maintenance_hobbs = Math.floor((hobbs_hours - used) * 100) / 100;
};

const payFlight = (
  context: EndpointContext,
  offer: Offer,
  price: FlightPrice,
  seconds: number,
): Omit<FlightOutcome, keyof LeaseReturnFields> => {
  const { game } = context;
  const { settlement, staff, crew } = calculateExperienceAndReputation(context, offer, price, seconds);
  const aircraft = refuseIfMissing(
    game.aircraft.find(({ instance_id }) => instance_id === price.aircraft_instance_id),
    'AIRCRAFT_NOT_AVAILABLE',
  );

  context.book(settlement.net_earned, 'FLIGHT', settlement.txn_id);
  game.airportFees.landing += settlement.landing_fee;
  game.airportFees.lighting += settlement.lighting_fee;
  game.economy.reputation = reputationAfterChange(game.economy.reputation, settlement.reputation_delta, { flat: true });
  gainXp(game, settlement.xp_gained + settlement.player_xp_bonus + settlement.discovery_xp);
  if (offer.contract) removePaidContract(context, offer);
  else addMilesForFlightTime(game, seconds);
  game.career.total_flights += 1;
  game.career.total_distance_nm += Math.round(offer.distance_nm * (price.flown ?? 1));
  game.career.total_flight_sec += seconds;
  game.career.total_earnings += settlement.net_earned;
  addItems(context, settlement.drops);
  if (price.flown !== 0) wearDown(context, aircraft, offer, price, crew);
  for (const grown of staff) {
    const employee = game.employees.find(({ instance_id }) => instance_id === grown.server_instance_id);
    if (employee) storeEmployeeProgress(employee, grown);
  }
  const crewIds = crew.flatMap(({ server_instance_id }) => server_instance_id ?? []);
  if (hasArrived(price)) moveTo(context, aircraft, crewIds, offer.arr_icao);

  const place = (instance_id: string) => ({ instance_id, location_icao: offer.arr_icao });
  return {
    settlement,
    aircraft: { ...aircraft },
    crew: staff.flatMap(({ server_instance_id }) => server_instance_id ?? []),
    movement: hasArrived(price)
      ? {
          cause: 'MISSION_COMPLETE',
          destination_icao: offer.arr_icao,
          user: { current_airport_icao: offer.arr_icao },
          aircraft: [place(aircraft.instance_id)],
          employees: crewIds.map(place),
        }
      : null,
  };
};

const collect = (context: EndpointContext, offer: Offer, price: FlightPrice, seconds: number): FlightOutcome => {
  const paid = payFlight(context, offer, price, seconds);
  releaseReservedAircraft(context, offer);
  return { ...paid, ...endLeaseAfterFlight(context, price.aircraft_instance_id) };
};

/** Pays the flight once. A repeated call returns the same settlement, even if its request has another id. */
export const completeFlight = (
  context: EndpointContext,
  offer: Offer,
  price: FlightPrice | undefined,
  elapsedSec?: number,
): CompletedFlight => {
  const { game } = context;
  if (!offer.outcome) {
    if (!price) throw new Refusal(409, 'NO_SESSION');
    offer.outcome = collect(context, offer, price, Math.round(elapsedSec ?? price.elapsed_sec));
  }
  offer.status = 'COLLECTED';
  offerStoreOf(context).put(offer.offer_id, offer);
  const { aircraft, crew, ...happened } = offer.outcome;
  return {
    economy: game.economy,
    ...happened,
    career: game.career,
    aircraft: [aircraft],
    visited_airports: game.visitedAirports,
    crew_growth: game.employees.filter(({ instance_id }) => crew.includes(instance_id)).map(getEmployeeProgress),
  };
};
