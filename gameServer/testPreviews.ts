/** For tests: works out what the screens promise the player, in the same way as the screens do. */
import { quoteTravel } from '../rules/airports/travel.ts';
import { ferrySpeedKts, litresPerHour } from '../rules/fleet/ferry.ts';
import { getHubMechanicsNotOnStrike } from '../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { aircraftMaintenanceStatus } from '../rules/fleet/maintenanceInterval.ts';
import { getMaintenanceKey, quoteMaintenance } from '../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import { calcReward } from '../rules/missions/baseRewardByAircraftCategory.ts';
import { isDispatcherWithinRadius, pickBestDispatcherClient } from '../rules/missions/bestDispatcherForMission.ts';
import { previewMissionReward } from '../rules/missions/rewardPreview.ts';
import type { ActiveMission } from '../rules/records/mission.ts';
import { buildCouponEffects, type MissionCoupon, type SpentCoupons } from '../rules/records/missionCoupons.ts';
import type { ServerCrewMission } from '../rules/records/server/autonomousCalls.ts';
import type { ServerAircraft } from '../rules/records/server/company.ts';
import type { OfferProposal } from '../rules/records/server/missionCalls.ts';
import type { CockpitSeat } from '../rules/records/staff.ts';
import { getAssignedHrSkillValue } from '../rules/staff/assignedHrStaff.ts';
import { weeklyPayroll } from '../rules/staff/salaries.ts';
import type { EndpointContext } from './endpointDefinition.ts';
import { isFlownByHiredCrew } from './fleet/fleet.ts';
import type { Aircraft } from './playerGameState.ts';
import { refuseIfMissing } from './refusals.ts';
import { staffOf, toStaffMember } from './staff/staffMembers.ts';

const findType = ({ game, reference }: EndpointContext, aircraftId: string) => {
  const aircraft = refuseIfMissing(game.aircraft.find(({ instance_id }) => instance_id === aircraftId));
  return { aircraft, type: refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id)) };
};

/** Returns the base reward, the pay and the fuel cost that the briefing of an offer shows, and who sits in the aircraft. */
export const previewFlightPay = (
  context: EndpointContext,
  aircraftId: string,
  departureIcao: string,
  offer: OfferProposal,
  coupons: SpentCoupons,
) => {
  const { game, reference, now } = context;
  const { type } = findType(context, aircraftId);
  const [departure, arrival, hub] = [departureIcao, offer.arr_icao, game.company.hub?.icao ?? ''].map((icao) =>
    refuseIfMissing(reference.airports.getByIcao(icao)),
  );
  if (!departure || !arrival || !hub) throw new Error('NO_AIRPORT');
  const inSeat = (slot: CockpitSeat) =>
    game.employees.find((one) => one.assigned_aircraft_instance_id === aircraftId && one.pilot_slot === slot) ?? null;
  const [captain, copilot] = [inSeat('CAPTAIN'), inSeat('COPILOT')];
  const best = pickBestDispatcherClient(staffOf(game, reference));
  const items = reference.items.getAll();
  const effectOf = (coupon: MissionCoupon) =>
    items.find(({ item_id }) => item_id === coupons[`${coupon}_item_id`])?.effect_value ?? undefined;
  const { mission_type: missionType, variation, load_factor: loadFactor } = offer;
  const { base, reward, fuelCost } = previewMissionReward(
    {
      mission: { missionType, variation, loadFactor, ...buildCouponEffects(effectOf) } as ActiveMission,
      distanceNm: offer.route.distance_nm,
      departure,
      arrival,
      type: {
        category: type.category,
        maxPax: type.max_pax,
        cargoCapKg: type.cargo_capacity_kg,
        premiumMultiplier: type.premium_reward_multiplier ?? 1,
      },
      playerLevel: game.economy.level,
      captain: captain && toStaffMember(reference, captain),
      copilot: copilot && toStaffMember(reference, copilot),
      dispatcher: isDispatcherWithinRadius(best, haversineNm(departure.lat, departure.lon, hub.lat, hub.lon)) ? best : null,
      litresPerHour: litresPerHour(type.fuel_burn_lph, type.category),
      cruiseKts: ferrySpeedKts(type.cruise_speed_kts, type.category),
      mtowLbs: type.mtow_lbs,
    },
    { now },
  );
  const crew = { captain_instance_id: captain?.instance_id ?? null, copilot_instance_id: copilot?.instance_id ?? null };
  return { base, reward, fuelCost, crew };
};

/**
 * Returns the fare that the client expects for a hired crew's mission. For VIPs, a hired crew gets the same as for other
 * passengers.
 */
export const previewCrewFare = (context: EndpointContext, session: ServerCrewMission): number => {
  const { category, max_pax, cargo_capacity_kg } = findType(context, session.aircraft_instance_id).type;
  const missionType = session.mission_type === 'VIP' ? 'PAX' : session.mission_type;
  return calcReward(
    session.distance_nm,
    missionType,
    1,
    session.reward_snapshot.load_factor,
    category,
    max_pax,
    cargo_capacity_kg,
  );
};

/** Returns the price and the time that the hangar shows before maintenance begins. */
export const previewMaintenance = (
  context: EndpointContext,
  aircraftId: string,
): { readonly cost: number; readonly minutes: number } => {
  const { game, reference } = context;
  const { aircraft, type } = findType(context, aircraftId);
  const hub = game.company.hub?.icao;
  const mechanics = aircraft.location_icao === hub ? getHubMechanicsNotOnStrike(staffOf(game, reference), hub) : [];
  const { category, maintenance_cost } = type;
  return quoteMaintenance({ category: getMaintenanceKey(category), maintenance_cost }, mechanics);
};

/** Returns how soon the hangar says that the aircraft needs maintenance. */
export const previewMaintenanceStatus = (
  { game, reference }: EndpointContext,
  { aircraft_type_id, location_icao, hobbs_hours, last_maintenance_hobbs }: ServerAircraft,
) => {
  const { category } = refuseIfMissing(reference.aircraft.getById(aircraft_type_id));
  const last_maintenance_at = last_maintenance_hobbs?.toFixed(2) ?? null;
  const parked = { category: getMaintenanceKey(category), parked_icao: location_icao ?? '', hobbs_hours, last_maintenance_at };
  return aircraftMaintenanceStatus(parked, staffOf(game, reference), game.company.hub?.icao);
};

/** Returns the aircraft as the player's save describes it. */
const toOwned = (context: EndpointContext, aircraft: Aircraft) => {
  const { instance_id, location_icao, transit_to_icao, maintenance_status, lease } = aircraft;
  const stay = maintenance_status === 'NONE' ? 'IDLE' : 'MAINTENANCE';
  const flight = transit_to_icao ? 'TRANSIT' : null;
  return {
    instance_id,
    parked_icao: location_icao,
    category: findType(context, instance_id).type.category,
    ai_status: isFlownByHiredCrew(context.game, instance_id) ? 'ON_MISSION_AI' : (flight ?? stay),
    lease_due_at: lease?.lease_due_at ?? null,
    lease_renewal_pending: lease?.renewal_pending ? 1 : 0,
  } as const;
};

/**
 * Returns the price that the map shows for a journey, alone or with this aircraft. Returns null when the map doesn't offer the
 * journey.
 */
export const previewPlayerTravelCost = (context: EndpointContext, icao: string, aircraftId: string | null): number | null => {
  const { game, reference, now } = context;
  const currentIcao = game.company.current_airport_icao ?? '';
  const fleet = game.aircraft.map((aircraft) => toOwned(context, aircraft));
  const { aircraft, cost, isAffordable } = quoteTravel({
    currentIcao,
    icao,
    from: reference.airports.getByIcao(currentIcao),
    to: refuseIfMissing(reference.airports.getByIcao(icao)),
    fleet,
    assigned: fleet.find(({ instance_id }) => instance_id === aircraftId),
    isWithAircraft: aircraftId !== null,
    balance: game.economy.balance,
    now,
  });
  return isAffordable && (aircraftId === null || aircraft) ? cost : null;
};

/** Returns the weekly salaries that the header bar shows. */
export const previewSalaries = ({ game, reference }: EndpointContext): number => {
  const staff = staffOf(game, reference).map((one) => {
    const seat = game.employees.find(({ instance_id }) => instance_id === one.server_instance_id)?.assigned_aircraft_instance_id;
    return { ...one, assigned_aircraft_id: seat ? 1 : null };
  });
  return Math.round(weeklyPayroll(staff) * (1 - getAssignedHrSkillValue(staff, 'H0P')));
};
