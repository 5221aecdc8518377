/** Sends a hired crew on a mission, or calls its aircraft back to the hub before it has arrived. */
import { randomUUID } from 'node:crypto';
import { journeyNm } from '../../rules/airports/travel.ts';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { hubMoveDurationMs } from '../../rules/fleet/timeToMoveAircraftToHub.ts';
import { interpolatePosition } from '../../rules/flight/greatCircle.ts';
import { getDispatcherSkillVal, pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { crewSkillDiscountFactor } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { missionMaxDistanceNm } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import { canCarry } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { canPilotFly } from '../../rules/staff/licenceRatings.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { crewOf, findReadyAircraft, isFlownByHiredCrew } from '../fleet/fleet.ts';
import { findAirportByCode } from '../flight/flightPrice.ts';
import type { Aircraft, Employee } from '../playerGameState.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { findRewardFactors } from '../rewardMultiplierEvents.ts';
import { staffOf, toStaffMember } from '../staff/staffMembers.ts';
import { addCrewFlight, type CrewFlight, cancelCrewFlight, storeCrewFlightProgress } from './hiredCrewFlights.ts';
import { priceCrewFlight } from './pay.ts';

/** A mission can be this much longer than the aircraft's longest distance, because the client rounds distances differently. */
const DISTANCE_TOLERANCE_NM = 2;

/**
 * Returns captain and copilot. Throws when a required seat is empty, or when a pilot is at another airport or has no rating for
 * the aircraft.
 */
const findCrew = ({ game }: EndpointContext, aircraft: Aircraft, type: CatalogueAircraft) => {
  const inSeat = (slot: Employee['pilot_slot']): Employee | undefined =>
    crewOf(game, aircraft.instance_id).find(({ role, pilot_slot }) => role === 'PILOT' && pilot_slot === slot);
  const [captain, copilot] = [inSeat('CAPTAIN'), inSeat('COPILOT')];
  const pilots = [captain, copilot].filter((pilot) => pilot !== undefined);
  const mayFly = pilots.every(
    ({ current_rating, location_icao }) =>
      location_icao === aircraft.location_icao && canPilotFly(current_rating, type.category, type.engine_count, type.size),
  );
  if (!captain || (type.crew_required === 2 && !copilot) || !mayFly) throw conflict('CREW_INVALID');
  return { captain, copilot };
};

/** Returns the duration of the flight in seconds. Skills of the crew and of the dispatcher can shorten it. */
const flightSeconds = (
  { game, reference }: EndpointContext,
  pilots: readonly (Employee | undefined)[],
  hours: number,
): number => {
  const crew = pilots.map((pilot) => pilot && toStaffMember(reference, pilot));
  const dispatcher = pickBestDispatcherClient(staffOf(game, reference));
  return Math.round(hours * 3600 * crewSkillDiscountFactor(crew, 'P03') * (1 - getDispatcherSkillVal(dispatcher, 'D01')));
};

export const startMission = (context: EndpointContext, aircraftId: string, candidate: AiMissionCandidate): CrewFlight => {
  const { game, reference, world, now, time } = context;
  if (isFlownByHiredCrew(game, aircraftId)) throw conflict('AIRCRAFT_BUSY');
  const aircraft = findReadyAircraft(context, aircraftId);
  if (aircraft.location_icao !== candidate.departure || isWornOut(aircraft)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  const type = refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE');
  const { captain, copilot } = findCrew(context, aircraft, type);

  const [departure, arrival] = [findAirportByCode(context, candidate.departure), findAirportByCode(context, candidate.arrival)];
  const distance_nm = journeyNm(departure, arrival);
  const farthest = missionMaxDistanceNm(type.range_nm ?? 0) + DISTANCE_TOLERANCE_NM;
  if (distance_nm === 0 || distance_nm > farthest || !canCarry(type, candidate.missionType))
    throw conflict('AIRCRAFT_INELIGIBLE');

  const cruise_speed_kts = ferrySpeedKts(type.cruise_speed_kts, type.category);
  const leg = {
    dep_icao: departure.icao,
    arr_icao: arrival.icao,
    mission_type: candidate.missionType,
    distance_nm,
    started_at: time,
    pilot_instance_id: captain.instance_id,
    copilot_instance_id: copilot?.instance_id ?? null,
    reward_snapshot: {
      cruise_speed_kts,
      load_factor: Math.min(1, Math.max(0, candidate.loadFactor)),
      cargo_capacity_kg: type.cargo_capacity_kg ?? 0,
    },
  };
  const factors = findRewardFactors(world.rewardEvents, 'ai', leg.mission_type, now);
  const session: CrewFlight = {
    ...leg,
    session_id: randomUUID(),
    aircraft_instance_id: aircraft.instance_id,
    status: 'ACTIVE',
    total_sec: world.aiTotalSec ?? flightSeconds(context, [captain, copilot], distance_nm / cruise_speed_kts),
    anchor_elapsed_sec: 0,
    completed_at: null,
    reward_snapshot: {
      ...leg.reward_snapshot,
      estimated_reward: priceCrewFlight(context, leg, type, factors).settlement.net_earned,
    },
  };
  addCrewFlight(context, session, factors);
  return session;
};

/** An aircraft that is called back flies to the hub at this speed, whatever its type. */
const RETURN_KTS = 460;

type Return = ServerReplyData<'POST /v1/ai-missions/return-hub'>;

/** Ends the mission without pay, and sends the aircraft to the hub from where it is now. */
export const returnToHub = (context: EndpointContext, session: CrewFlight, toIcao: string, claimedSec: number): Return => {
  const { game, now } = context;
  if (game.company.hub?.icao !== toIcao) throw conflict('INVALID_DESTINATION');
  storeCrewFlightProgress(context, session, claimedSec);
  const [departure, arrival, hub] = [session.dep_icao, session.arr_icao, toIcao].map((icao) => findAirportByCode(context, icao));
  const aircraft = game.aircraft.find(({ instance_id }) => instance_id === session.aircraft_instance_id);
  if (!departure || !arrival || !hub || !aircraft) throw conflict('AIRCRAFT_NOT_AVAILABLE');

  const origin = interpolatePosition(departure, arrival, Math.min(1, claimedSec / session.total_sec));
  const seconds = Math.round(hubMoveDurationMs(origin, hub, RETURN_KTS) / 1000);
  const arrives_at = new Date(now + seconds * 1000).toISOString();
  cancelCrewFlight(context, session);
  aircraft.transit_to_icao = toIcao;
  aircraft.transit_arrives_at = arrives_at;
  aircraft.transit_cause = 'AI_RETURN_HUB';
  const place = { origin_lat: origin.lat, origin_lon: origin.lon };
  return { aircraft, transit: { instance_id: aircraft.instance_id, to_icao: toIcao, arrives_at, ...place } };
};
