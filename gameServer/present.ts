/**
 * Replies tell what happened and what is. The first part is kept for a request that comes again; the second is
 * read afresh each time, since a client that got an older state after a newer one would be stuck.
 */
import type { ServerAiSession, ServerMaintenanceSession } from '../rules/records/server/autonomousCalls.ts';
import type { ServerAircraft, ServerEmployee, ServerMovement, ServerPlace } from '../rules/records/server/company.ts';
import { accountRecord } from './company/paidNames.ts';
import type { AccountTurn, Turn } from './endpoint.ts';
import { companyRecord, type Game } from './game.ts';
import { visitShop } from './market/itemShop.ts';
import { conflict } from './refusals.ts';

type Named = Readonly<{ instance_id: string }>;

const everybody = 'ALL';

const byId = <Known extends Named>(known: readonly Known[], id: string): Known | undefined =>
  known.find(({ instance_id }) => instance_id === id);

/** A sold aircraft is shown as such: some replies may not lack it. */
const presentAircraft = (game: Game, first: ServerAircraft): ServerAircraft =>
  byId(game.aircraft, first.instance_id) ?? { ...first, status: 'SOLD' };

/** Staff dismissed since then are left out. */
const presentGrowth = (game: Game, first: readonly Named[]) =>
  first.flatMap((one) => {
    const employee = byId(game.employees, one.instance_id);
    if (!employee) return [];
    const { current_xp, current_level, current_rating, grade } = employee;
    return [{ ...one, current_xp, current_level, current_rating, grade }];
  });

const presentPlaces = (known: readonly (Named & Readonly<{ location_icao: string | null }>)[], moved: readonly ServerPlace[]) =>
  moved.flatMap((one) => {
    const there = byId(known, one.instance_id);
    return there ? [{ ...one, location_icao: there.location_icao ?? one.location_icao }] : [];
  });

/** Clients ignore somebody without a contract, but take over the rest of the reply. */
const presentEmployee = (game: Game, first: ServerEmployee): ServerEmployee =>
  byId(game.employees, first.instance_id) ?? { ...first, contract_status: 'PENDING' };

/** No client can take over the way of an aircraft that it has lost: asked again, it is refused for good. */
const checkOwned = (game: Game, instanceId: string): void => {
  if (!byId(game.aircraft, instanceId)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
};

/** Of an aircraft, or of people, who are told in `employees`. */
const presentJourney = <Journey extends Partial<Named>>(game: Game, first: Journey): Journey => {
  if (first.instance_id !== undefined) checkOwned(game, first.instance_id);
  return first;
};

/** One that is forgotten by now has ended. */
const presentSession = (game: Game, first: ServerAiSession | ServerMaintenanceSession) => {
  const hasBegun = first.status === 'ACTIVE';
  if (hasBegun && 'pilot_instance_id' in first) checkOwned(game, first.aircraft_instance_id);
  const known = [...game.maintenance, ...game.aiSessions].find(({ session_id }) => session_id === first.session_id);
  return known ?? { ...first, status: hasBegun ? 'CANCELLED' : first.status };
};

/** `first` is what the rule answered. */
// Written as a method, so that each reader may name the type of its own key.
type Reader = { read(turn: Turn, first: unknown): unknown }['read'];

/** By the key in a reply. Where the rule answered null, null stays. */
const readers: Readonly<Record<string, Reader>> = {
  account: ({ account }) => accountRecord(account),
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
  session: ({ game }, first: ServerAiSession | ServerMaintenanceSession) => presentSession(game, first),
  relocation: ({ game }, first: Partial<Named>) => presentJourney(game, first),
  transit: ({ game }, first: Named) => presentJourney(game, first),
  shop: (turn, first: { icao: string }) => ({ ...first, ...visitShop(turn, first.icao) }),
  movement: ({ game }, first: ServerMovement) => ({
    ...first,
    user: first.user && { current_airport_icao: game.company.current_airport_icao ?? first.user.current_airport_icao },
    aircraft: presentPlaces(game.aircraft, first.aircraft),
    employees: presentPlaces(game.employees, first.employees),
  }),
};

/** These are read whole: nothing of them needs to be kept. */
const unkept = new Set(['economy', 'company', 'inventory', 'career', 'visited_airports', 'pity']);

/** What of a reply is kept. */
export const remember = (game: Game | null, reply: object): string =>
  JSON.stringify(
    Object.fromEntries(
      Object.entries(reply).map(([key, value]) => {
        if (value && unkept.has(key)) return [key, {}];
        if (key !== 'employees' || !game) return [key, value];
        return [key, value.length === game.employees.length ? everybody : value.map((one: Named) => one.instance_id)];
      }),
    ),
  );

export const recall = (turn: AccountTurn, kept: string): object => {
  const reply: Record<string, unknown> = JSON.parse(kept);
  const { game } = turn;
  if (!game) return reply;
  return Object.fromEntries(
    Object.entries(reply).map(([key, first]) => {
      const reader = first === null ? undefined : readers[key];
      return [key, reader ? reader({ ...turn, game }, first) : first];
    }),
  );
};
