/** Imports a game that began before there was a server. It comes in four parts, each of which is imported once, in any order. */
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { AccountEndpointContext, EndpointContext } from '../endpointDefinition.ts';
import { createAircraft } from '../fleet/createAircraft.ts';
import { companyRecord, createEmptyGameState, type PlayerGameState } from '../playerGameState.ts';
import { newEmployee } from '../staff/employeeRecords.ts';

type Part = PlayerGameState['missingImports'][number];

/** Imports one part of the game, but only once. Nothing is imported into a game that began on the server. */
const takeOver = (context: AccountEndpointContext, part: Part, apply: (context: EndpointContext) => void): PlayerGameState => {
  context.game ??= { ...createEmptyGameState(context.now), missingImports: ['economy', 'aircraft', 'employees', 'state'] };
  const { game } = context;
  if (game.missingImports.includes(part)) {
    apply({ ...context, game });
    game.missingImports = game.missingImports.filter((one) => one !== part);
    findPlaces(game);
  }
  return game;
};

/** Moves aircraft and employees to the hub if their airport is missing, as it is in some old saves. */
const findPlaces = ({ company, employees, aircraft }: PlayerGameState): void => {
  const hub = company.hub?.icao ?? null;
  for (const one of [...aircraft, ...employees]) one.location_icao ??= hub;
  for (const employee of employees) {
    if (employee.role !== 'PILOT' && employee.status === 'ASSIGNED') employee.assigned_icao ??= hub;
  }
};

const idsOf = (records: readonly { local_id: number | null; instance_id: string }[]) =>
  records.flatMap(({ local_id, instance_id }) => (local_id === null ? [] : [{ local_id, instance_id }]));

type Call<Name extends Part> = `POST /v1/migration/import-${Name}`;

export const importEconomy = (
  context: AccountEndpointContext,
  { snapshot }: Pick<ServerRequest<Call<'economy'>>, 'snapshot'>,
): ServerReplyData<Call<'economy'>> => {
  const game = takeOver(context, 'economy', ({ game: { economy }, book }) => {
    const { special_currency, loan_amount, xp, level, reputation, flight_seconds_acc } = snapshot;
    Object.assign(economy, { special_currency, loan_amount, xp, level, reputation, flight_seconds_acc });
    book(snapshot.balance, 'IMPORT');
  });
  return { economy: game.economy, import: {} };
};

export const importAircraft = (
  context: AccountEndpointContext,
  { aircraft }: ServerRequest<Call<'aircraft'>>,
): ServerReplyData<Call<'aircraft'>> => {
  const game = takeOver(context, 'aircraft', ({ game: { aircraft: fleet }, reference }) => {
    for (const { total_flight_sec: _, ...entry } of aircraft) {
      const type = reference.aircraft.getById(entry.aircraft_type_id);
      if (!type) continue;
      const fresh = createAircraft(type, { at: entry.location_icao });
      const max_life_hours = Math.max(fresh.max_life_hours, entry.remaining_life_hours);
      fleet.push({ ...fresh, ...entry, max_life_hours, hub_visited_ever: entry.hub_visited_ever ?? 0 });
    }
  });
  return { imported: idsOf(game.aircraft), aircraft: game.aircraft };
};

export const importEmployees = (
  context: AccountEndpointContext,
  { employees }: ServerRequest<Call<'employees'>>,
): ServerReplyData<Call<'employees'>> => {
  const game = takeOver(context, 'employees', ({ game: { employees: staff }, reference, time }) => {
    for (const { status, ...entry } of employees) {
      const known = reference.employees.getById(entry.employee_type_id);
      if (!known || staff.some(({ employee_type_id }) => employee_type_id === known.id)) continue;
      const fresh = newEmployee(known, time);
      staff.push({
        ...fresh,
        ...entry,
        contract_status: 'CONTRACTED',
        // Pilots become unassigned, because the request doesn't say which seats they had. Employees on strike become unassigned,
        // too, because the server has no status for a strike.
        status: status === 'ASSIGNED' && known.role !== 'PILOT' ? 'ASSIGNED' : 'UNASSIGNED',
        // In some old saves, the rating is an empty string.
        current_rating: entry.current_rating || fresh.current_rating,
      });
    }
  });
  return { imported: idsOf(game.employees), employees: game.employees };
};

export const importState = (
  context: AccountEndpointContext,
  { state }: ServerRequest<Call<'state'>>,
): ServerReplyData<Call<'state'>> => {
  const game = takeOver(context, 'state', ({ game: old, time }) => {
    const { hub_icao, current_airport_icao, office_level, hub_transfer_used, training_manual, pilot_rating_index } = state;
    Object.assign(old.company, { current_airport_icao, office_level, hub_transfer_used, training_manual, pilot_rating_index });
    // If a damaged save has lost its hub, the airport where the player is becomes the hub. The game can't go on without a hub.
    const hub = hub_icao ?? current_airport_icao;
    old.company.hub = hub ? { icao: hub } : null;
    const { ai_missions_done, ...career } = state.career;
    old.career = career;
    old.aiMissionsDone = ai_missions_done;
    old.inventory = state.items.map((item) => ({ ...item, acquired_at: time }));
    old.visitedAirports = [...new Set([hub, current_airport_icao])].flatMap((icao) => icao ?? []);
  });
  return { company: companyRecord(game, context.now), inventory: game.inventory, import: {} };
};
