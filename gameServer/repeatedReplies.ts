/**
 * Prepares the replies to requests that are sent again. Facts that don't change, such as a price that was paid, come from the
 * first reply. The company's state is read afresh each time, because clients refuse a state that is older than the one they have.
 */
import type { ServerCrewMission, ServerMaintenanceSession } from '../rules/records/server/autonomousCalls.ts';
import type {
  AircraftOrEmployeeLocation,
  ServerAircraft,
  ServerEmployee,
  ServerMovement,
} from '../rules/records/server/company.ts';
import { toAccountForClient } from './company/nameChanges.ts';
import type { AccountEndpointContext, EndpointContext } from './endpointDefinition.ts';
import { listShopItems } from './market/itemShop.ts';
import { companyRecord, type PlayerGameState } from './playerGameState.ts';
import { conflict } from './refusals.ts';

type Named = Readonly<{ instance_id: string }>;

const everybody = 'ALL';

const byId = <Known extends Named>(known: readonly Known[], id: string): Known | undefined =>
  known.find(({ instance_id }) => instance_id === id);

/**
 * If the aircraft was sold after the first reply, it is returned with the status "SOLD", because some replies must contain an
 * aircraft.
 */
const presentAircraft = (game: PlayerGameState, first: ServerAircraft): ServerAircraft =>
  byId(game.aircraft, first.instance_id) ?? { ...first, status: 'SOLD' };

/** Returns the employees' current experience. Those dismissed since the first reply are left out. */
const presentGrowth = (game: PlayerGameState, first: readonly Named[]) =>
  first.flatMap((one) => {
    const employee = byId(game.employees, one.instance_id);
    if (!employee) return [];
    const { current_xp, current_level, current_rating, grade } = employee;
    return [{ ...one, current_xp, current_level, current_rating, grade }];
  });

const presentPlaces = (
  known: readonly (Named & Readonly<{ location_icao: string | null }>)[],
  moved: readonly AircraftOrEmployeeLocation[],
) =>
  moved.flatMap((one) => {
    const there = byId(known, one.instance_id);
    return there ? [{ ...one, location_icao: there.location_icao ?? one.location_icao }] : [];
  });

/** Returns a dismissed employee as one without a contract: clients ignore that employee, but accept the rest of the reply. */
const presentEmployee = (game: PlayerGameState, first: ServerEmployee): ServerEmployee =>
  byId(game.employees, first.instance_id) ?? { ...first, contract_status: 'PENDING' };

/**
 * Refuses the request for good when the company no longer has the aircraft, because a client can't store a journey without its
 * aircraft.
 */
const checkOwned = (game: PlayerGameState, instanceId: string): void => {
  if (!byId(game.aircraft, instanceId)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
};

/** Returns the journey unchanged, or refuses the request when the company no longer has the aircraft. */
const presentJourney = <Journey extends Partial<Named>>(game: PlayerGameState, first: Journey): Journey => {
  if (first.instance_id !== undefined) checkOwned(game, first.instance_id);
  return first;
};

/**
 * Returns the current state of a hired crew's flight or of maintenance. If the server has deleted the record, the flight or
 * maintenance is over, and isn't returned as active any more.
 */
const presentSession = (game: PlayerGameState, first: ServerCrewMission | ServerMaintenanceSession) => {
  const hasBegun = first.status === 'ACTIVE';
  if (hasBegun && 'pilot_instance_id' in first) checkOwned(game, first.aircraft_instance_id);
  const known = [...game.maintenance, ...game.aiSessions].find(({ session_id }) => session_id === first.session_id);
  return known ?? { ...first, status: hasBegun ? 'CANCELLED' : first.status };
};

/** Returns the current value for one key of a reply. `first` is the value from the first reply. */
// The type is taken from a method, because the compiler then lets each reader declare a type for its own `first`.
type Reader = { read(context: EndpointContext, first: unknown): unknown }['read'];

/** How to read the current value for each key of a reply. A key that was null in the first reply stays null. */
const readers: Readonly<Record<string, Reader>> = {
  account: ({ account }) => toAccountForClient(account),
  economy: ({ game }) => game.economy,
  company: ({ game, now }) => companyRecord(game, now),
  inventory: ({ game }) => game.inventory,
  current_airport_icao: ({ game }) => game.company.current_airport_icao,
  career: ({ game }) => game.career,
  visited_airports: ({ game }) => game.visitedAirports,
  training_manual: ({ game }) => game.company.training_manual,
  pilot_rating_index: ({ game }) => game.company.pilot_rating_index,
  pity: ({ game }) => game.pity,
  ai_missions_done: ({ game }) => game.aiMissionsDone,
  aircraft: ({ game }, first: ServerAircraft | readonly ServerAircraft[]) =>
    'instance_id' in first ? presentAircraft(game, first) : first.map((one) => presentAircraft(game, one)),
  employee: ({ game }, first: ServerEmployee) => presentEmployee(game, first),
  employees: ({ game }, first: typeof everybody | readonly string[]) =>
    first === everybody ? game.employees : game.employees.filter(({ instance_id }) => first.includes(instance_id)),
  crew_growth: ({ game }, first: readonly Named[]) => presentGrowth(game, first),
  mechanics: ({ game }, first: readonly Named[]) => presentGrowth(game, first),
  session: ({ game }, first: ServerCrewMission | ServerMaintenanceSession) => presentSession(game, first),
  relocation: ({ game }, first: Partial<Named>) => presentJourney(game, first),
  transit: ({ game }, first: Named) => presentJourney(game, first),
  shop: (context, first: { icao: string }) => ({ ...first, ...listShopItems(context, first.icao) }),
  movement: ({ game }, first: ServerMovement) => ({
    ...first,
    user: first.user && { current_airport_icao: game.company.current_airport_icao ?? first.user.current_airport_icao },
    aircraft: presentPlaces(game.aircraft, first.aircraft),
    employees: presentPlaces(game.employees, first.employees),
  }),
};

/** A repeated reply contains the current state of these values, so nothing of them has to be stored with the first reply. */
const unkept = new Set(['economy', 'company', 'inventory', 'career', 'visited_airports', 'pity']);

/** Returns the part of a reply that has to be stored, as JSON. */
export const toStoredReply = (game: PlayerGameState | null, reply: object): string =>
  JSON.stringify(
    Object.fromEntries(
      Object.entries(reply).map(([key, value]) => {
        if (value && unkept.has(key)) return [key, {}];
        if (key !== 'employees' || !game) return [key, value];
        return [key, value.length === game.employees.length ? everybody : value.map((one: Named) => one.instance_id)];
      }),
    ),
  );

export const addCurrentStateToReply = (context: AccountEndpointContext, kept: string): object => {
  const reply: Record<string, unknown> = JSON.parse(kept);
  const { game } = context;
  if (!game) return reply;
  return Object.fromEntries(
    Object.entries(reply).map(([key, first]) => {
      const reader = first === null ? undefined : readers[key];
      return [key, reader ? reader({ ...context, game }, first) : first];
    }),
  );
};
