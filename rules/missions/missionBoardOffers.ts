/** Creates random offers for the mission board of an airport. Their pay and their expiry are computed elsewhere. */
import { distanceNm } from '../flight/greatCircle.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import type { MissionAircraftClass, MissionCandidate, MissionType } from '../records/mission.ts';
import { missionReferenceCandidates } from './aircraftChoiceForOffer.ts';
import { isHardBlocked, isMissionRouteAllowed, isRouteAllowed } from './forbiddenRoutesAndVisitedAirports.ts';
import {
  generatePerAircraftMissionCandidates,
  type MissionCandidateRules,
  type OfferRandomSources,
  pickMissionCandidateType,
  rollRewardVariation,
} from './generation.ts';
import { rollMissionBaseLoadFactor } from './loadFactorWithMinimumFromDispatcher.ts';
import {
  CATEGORY_DISTANCE,
  CATEGORY_ZOOM,
  canOperateAtAirport,
  getNextCategory,
  getTopCategory,
  isMissionDestinationAllowed,
  missionCandidateQueryZoom,
  missionClassOfAircraft,
} from './missionAirportsByAircraftClass.ts';
import { getMissionCandidateBounds, missionMaxDistanceNm } from './missionDistanceAndSearchArea.ts';
import { withGeneralMissionPolicy } from './missionDistanceRulesByAircraft.ts';
import {
  type AirportForMissionOffer,
  type Destination,
  type SelectedDestination,
  selectDestinationsForAircraft,
  selectDestinationsForClass,
} from './offerDestinationsByAircraftClass.ts';
import { MAX_APPEAR_OFFSET_MIN, MAX_DURATION_JITTER_MIN } from './offerLifetime.ts';
import { hasCargoCapacity, hasPassengerCapacity } from './passengerAndCargoCapacity.ts';

const BASE_SLOTS_BY_TYPE: Readonly<Record<string, number>> = { small_airport: 5, medium_airport: 7, large_airport: 10 };
const HUB_BONUS_BY_TYPE: Readonly<Record<string, number>> = { small_airport: 2, medium_airport: 4, large_airport: 7 };

export interface MissionBoardInput {
  readonly airport: AirportForMissionOffer;
  /** The company's hubs, oldest first. The oldest is the home hub. */
  readonly hubIcaos: readonly string[];
  /** The home hub. Null when there is none, or when it isn't known. */
  readonly hub: AirportForMissionOffer | null;
  readonly fleet: readonly Pick<OwnedAircraftRow, 'id' | 'aircraft_id' | 'type' | 'status'>[];
  readonly assignedAircraftId: number | null;
  readonly catalogue: readonly CatalogueAircraft[];
  /** How many offers the company's best dispatcher adds to the board of any airport. This can be a fraction. */
  readonly slotBonus: number;
  /** The best dispatcher's bonuses for offers from this airport. They are 0 when the airport is too far from the hub. */
  readonly dispatcher: Pick<MissionCandidateRules, 'd05CargoBonus' | 'd06PaxBonus' | 'd09LoadFactorFloor'>;
  /** The codes, in capitals, of airports that get no missions. */
  readonly exclusions: ReadonlySet<string>;
  /** Whether the offers join an existing list. If so, they appear one after the other. */
  readonly isMerge: boolean;
}

/** Returns how many offers the board has room for, not counting the special event's offer. The result can be a fraction. */
export const countBoardSlots = ({
  airport,
  hubIcaos,
  slotBonus,
}: Pick<MissionBoardInput, 'airport' | 'hubIcaos' | 'slotBonus'>) => {
  const hubBonus = hubIcaos.includes(airport.icao) ? (HUB_BONUS_BY_TYPE[airport.type] ?? 0) : 0;
  return (BASE_SLOTS_BY_TYPE[airport.type] ?? 7) + hubBonus + slotBonus;
};

const boardOf = (input: MissionBoardInput) => {
  const { fleet, assignedAircraftId, catalogue } = input;
  const available = fleet.filter(({ status }) => status !== '정비중');
  const assigned = fleet.find(({ id }) => id === assignedAircraftId);
  const assignedType = catalogue.find(({ aircraft_id }) => aircraft_id === assigned?.aircraft_id);
  return {
    ...input,
    hubIcao: input.hubIcaos[0] ?? null,
    topClass: getTopCategory(available, catalogue),
    hasAirliner: available.some((aircraft) => missionClassOfAircraft(aircraft, catalogue) === 'Airliner'),
    assignedClass: assigned && missionClassOfAircraft(assigned, catalogue),
    assignedType: assignedType && withGeneralMissionPolicy(assignedType),
  };
};
type Board = ReturnType<typeof boardOf>;

const searchOf = ({ airport, topClass, assignedType }: Board) => {
  const maxDistanceNm = assignedType?.range_nm
    ? missionMaxDistanceNm(assignedType.range_nm)
    : CATEGORY_DISTANCE[getNextCategory(topClass)].max;
  return {
    maxDistanceNm,
    /** The zoom level for the airport query. Below a zoom of 8, the query leaves out small airports. */
    zoom: missionCandidateQueryZoom(assignedType?.allowed_airport_types, CATEGORY_ZOOM[topClass]),
    bounds: getMissionCandidateBounds(airport.lat, airport.lon, maxDistanceNm),
  };
};

/** Returns the area and the zoom level for the query that finds the airports for the board's offers. */
export const planDestinationSearch = (input: MissionBoardInput): ReturnType<typeof searchOf> => searchOf(boardOf(input));

const findDestinations = (board: Board, airports: readonly AirportForMissionOffer[]): Destination[] => {
  const { airport: from, exclusions } = board;
  const { maxDistanceNm, bounds, zoom } = searchOf(board);
  return airports
    .filter(({ type, lat, lon }) => {
      const isInBox = bounds.minLat <= lat && lat <= bounds.maxLat && bounds.minLon <= lon && lon <= bounds.maxLon;
      return isInBox && (zoom >= 8 || type !== 'small_airport');
    })
    .map((airport) => ({ airport, distNm: Math.round(distanceNm(from, airport)) }))
    .filter(
      ({ airport, distNm }) =>
        0 < distNm &&
        distNm <= maxDistanceNm &&
        airport.icao !== from.icao &&
        isMissionRouteAllowed(exclusions, from.icao, airport.icao) &&
        !isHardBlocked(from.iso_country, airport.iso_country),
    );
};

const capabilityOf = (types: readonly CatalogueAircraft[]) => ({
  canPax: types.some(hasPassengerCapacity),
  canCargo: types.some(hasCargoCapacity),
});

const capabilityOfClass = ({ catalogue, assignedClass, assignedType }: Board, missionClass: MissionAircraftClass) => {
  if (assignedType && assignedClass === missionClass) return capabilityOf([assignedType]);
  // Only the classes "Jet" and "Airliner" are also categories of the catalogue. For the other classes, no types are found here,
  // and their aircraft are assumed to carry everything.
  const types = catalogue.filter(({ category }) => category === missionClass);
  return types.length ? capabilityOf(types) : { canPax: true, canCargo: true };
};

type BoardSources = OfferRandomSources & { readonly now: number };

const rollTimes = ({ isMerge }: Board, { rng, now }: BoardSources) => ({
  appearOffsetMin: isMerge ? Math.floor(rng() * (MAX_APPEAR_OFFSET_MIN + 1)) : 0,
  durationOffsetMin: Math.round(rng() * 2 * MAX_DURATION_JITTER_MIN) - MAX_DURATION_JITTER_MIN,
  createdAt: new Date(now).toISOString(),
});

const createOffer = (
  board: Board,
  { destination, missionClass, isOwn }: SelectedDestination,
  position: number,
  sources: BoardSources,
): MissionCandidate | null => {
  const { airport, assignedType, dispatcher } = board;
  const canFly = (missionType: MissionType): boolean =>
    missionReferenceCandidates(board.catalogue, missionClass, missionType, destination.distNm, destination.airport.type).length >
    0;
  const { canPax, canCargo } = capabilityOfClass(board, missionClass);

  const [candidate] = generatePerAircraftMissionCandidates(
    {
      idPrefix: `gen-${airport.icao}-${position}-${sources.now}`,
      departure: airport,
      airports: [destination.airport],
      category: missionClass,
      allowedAirportTypes: isOwn ? assignedType?.allowed_airport_types : undefined,
      hubIcao: board.hubIcao,
      distMinNm: assignedType?.mission_dist_min_nm,
      rangeNm: assignedType?.range_nm,
      profile: assignedType?.dist_profile ?? 'medium',
      rules: {
        ...dispatcher,
        canPax: canPax && canFly('PAX'),
        canCargo: canCargo && canFly('Cargo'),
        vipEligible: assignedType?.vip_eligible === 1 && canFly('VIP'),
      },
      count: 1,
    },
    sources,
  );
  if (!candidate || !isRouteAllowed(airport, destination.airport)) return null;
  return { ...candidate, ...rollTimes(board, sources) };
};

const EVENT_DEPARTURE = 'ZBAA';
const EVENT_ARRIVAL = 'ZKPY';

export const isEventOffer = ({ departure, arrival }: Pick<MissionCandidate, 'departure' | 'arrival'>): boolean =>
  departure === EVENT_DEPARTURE && arrival === EVENT_ARRIVAL;

/**
 * Creates the special event's offer, the only offer that leads to `EVENT_ARRIVAL`. Returns null when the player can't take part.
 */
const createEventOffer = (
  board: Board,
  destinations: readonly Destination[],
  { rng, now }: BoardSources,
): MissionCandidate | null => {
  const isOpen =
    board.airport.icao === EVENT_DEPARTURE &&
    board.hasAirliner &&
    destinations.some(({ airport }) => airport.icao === EVENT_ARRIVAL && airport.type === 'large_airport');
  if (!isOpen) return null;
  const { canPax, canCargo } = capabilityOfClass(board, 'Airliner');
  const types: MissionType[] = [...(canCargo ? ['Cargo' as const] : []), ...(canPax ? ['PAX' as const] : [])];
  const missionType = types[Math.floor(rng() * types.length)];
  return missionType
    ? {
        id: `event-zkpy-${EVENT_DEPARTURE}-${now}`,
        departure: EVENT_DEPARTURE,
        arrival: EVENT_ARRIVAL,
        missionType,
        aircraftCategory: 'Airliner',
        loadFactor: rollMissionBaseLoadFactor(missionType, rng),
        variation: rollRewardVariation(rng),
      }
    : null;
};

/**
 * Creates an offer for a flight back to the hub, with the aircraft that the player has boarded. Returns null when this aircraft
 * can't fly there.
 */
const createHubReturnOffer = (board: Board, sources: BoardSources): MissionCandidate | null => {
  const { airport, hub, assignedClass, assignedType } = board;
  if (!hub || hub.icao === airport.icao || !assignedClass || !assignedType?.range_nm) return null;
  const distNm = Math.round(distanceNm(airport, hub));
  const canReach =
    isMissionRouteAllowed(board.exclusions, airport.icao, hub.icao) &&
    distNm <= missionMaxDistanceNm(assignedType.range_nm) &&
    canOperateAtAirport(assignedType.allowed_airport_types, hub.type) &&
    isMissionDestinationAllowed(assignedClass, hub, hub.icao);
  const { rng, now, pickCargoLabel } = sources;
  const rules = {
    ...capabilityOf([assignedType]),
    vipEligible: assignedType.vip_eligible === 1,
    d05CargoBonus: 0,
    d06PaxBonus: 0,
    category: assignedClass,
  };
  const missionType = canReach && pickMissionCandidateType(rules, rng);
  if (!missionType) return null;
  return {
    id: `hub-return-${airport.icao}-${hub.icao}-${now}`,
    departure: airport.icao,
    arrival: hub.icao,
    missionType,
    aircraftCategory: assignedClass,
    loadFactor: rollMissionBaseLoadFactor(missionType, rng),
    variation: rollRewardVariation(rng),
    ...rollTimes(board, sources),
    isHubReturn: true,
    ...(missionType === 'Cargo' && { cargoLabel: pickCargoLabel(assignedClass, rng) }),
  };
};

/**
 * Returns the board's offers: first the flight back to the hub, last the special event's offer. Returns null when the type of the
 * aircraft that the player has boarded isn't known. `airports` must include all airports in the area of `planDestinationSearch`.
 */
export const createBoardOffers = (
  input: MissionBoardInput,
  airports: readonly AirportForMissionOffer[],
  sources: BoardSources,
): readonly MissionCandidate[] | null => {
  const board = boardOf(input);
  const { assignedClass, assignedType, hubIcao } = board;
  if (assignedClass && !assignedType) return null;

  const slots = countBoardSlots(input);
  const destinations = findDestinations(board, airports);
  const selection =
    assignedClass && assignedType
      ? selectDestinationsForAircraft(
          destinations,
          slots,
          { type: assignedType, missionClass: assignedClass, hubIcao },
          sources.rng,
        )
      : selectDestinationsForClass(destinations, slots, board.topClass, sources.rng);

  const offers = selection
    .filter(({ destination }) => destination.airport.icao !== EVENT_ARRIVAL)
    .flatMap((selected, position) => createOffer(board, selected, position, sources) ?? []);
  const event = createEventOffer(board, destinations, sources) ?? [];
  const hubReturn = createHubReturnOffer(board, sources);
  return hubReturn ? [hubReturn, ...offers.slice(0, Math.floor(slots - 1))].concat(event) : offers.concat(event);
};
