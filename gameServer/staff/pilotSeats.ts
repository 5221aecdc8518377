/**
 * Changes who flies which aircraft. A pilot who gets a seat travels to the aircraft at once, and the company pays for the
 * journey.
 */
import { calculateRelocationCost } from '../../rules/fleet/ferry.ts';
import type { ServerMovement } from '../../rules/records/server/company.ts';
import type { CockpitSeat } from '../../rules/records/staff.ts';
import { canPilotFly } from '../../rules/staff/licenceRatings.ts';
import { distanceBetween } from '../airportDistance.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { isFlownByHiredCrew } from '../fleet/fleet.ts';
import type { Aircraft, Employee } from '../playerGameState.ts';
import { unassign } from './staffMembers.ts';

export interface SeatWish {
  readonly aircraftId: string;
  readonly slot: CockpitSeat;
  /** The pilot who gets the seat. Null empties the seat. */
  readonly pilotId: string | null;
}

/**
 * Names the wish that was refused by its aircraft, so that a caller with several wishes can tell
 * which ones failed.
 */
export interface SeatFailure {
  /** Null when the failure isn't about a single aircraft. */
  readonly aircraftId: string | null;
  readonly code: 'CREW_IN_AI_MISSION' | 'AIRCRAFT_NOT_AVAILABLE' | 'PILOT_RATING' | 'CREW_INVALID' | 'INSUFFICIENT_FUNDS';
}

export interface SeatChange {
  readonly employees: readonly Employee[];
  readonly movement: ServerMovement | null;
  readonly cost: number;
}

/**
 * Employees hold the seat data, so the answer changes as soon as `unassign` or a boarding step has
 * run.
 */
const holderOf = ({ game }: EndpointContext, { aircraftId, slot }: SeatWish): Employee | undefined =>
  game.employees.find((one) => one.assigned_aircraft_instance_id === aircraftId && one.pilot_slot === slot);

/** If the aircraft is in the air, returns the code with which a change of its crew is refused. Otherwise returns null. */
const whyLocked = ({ game }: EndpointContext, { instance_id, transit_to_icao }: Aircraft): SeatFailure['code'] | null => {
  if (isFlownByHiredCrew(game, instance_id)) return 'CREW_IN_AI_MISSION';
  return transit_to_icao === null ? null : 'AIRCRAFT_NOT_AVAILABLE';
};

/**
 * Checks one wish without changing anything. It needs the whole list of wishes to notice a pilot
 * who is wanted in two seats.
 */
const whyNot = (context: EndpointContext, wish: SeatWish, wishes: readonly SeatWish[]): SeatFailure['code'] | null => {
  const { game, reference } = context;
  const { aircraftId, pilotId } = wish;
  const findOne = (id: string | null) => game.aircraft.find(({ instance_id }) => instance_id === id);
  const aircraft = findOne(aircraftId);
  if (!aircraft) return 'AIRCRAFT_NOT_AVAILABLE';
  // A wish that matches the present crew passes before the lock check, so a batch may include an
  // aircraft in the air as long as its crew stays the same.
  if (pilotId === (holderOf(context, wish)?.instance_id ?? null)) return null;
  const locked = whyLocked(context, aircraft);
  // Emptying a seat needs no pilot checks, only an aircraft that isn't locked.
  if (locked || pilotId === null) return locked;

  const pilot = game.employees.find(({ instance_id }) => instance_id === pilotId);
  // The count includes this wish, so 1 is normal. If one pilot is wanted as both captain and
  // copilot, it is 2 and the wish fails.
  const isWanted = wishes.filter((other) => other.pilotId === pilotId).length;
  if (pilot?.role !== 'PILOT' || pilot.contract_status !== 'CONTRACTED' || isWanted > 1) return 'CREW_INVALID';
  // The pilot may still sit in another aircraft, which would lose a crew member, so that one must
  // not be locked either.
  const left = findOne(pilot.assigned_aircraft_instance_id);
  const lockedIn = left ? whyLocked(context, left) : null;
  if (lockedIn) return lockedIn;
  const type = reference.aircraft.getById(aircraft.aircraft_type_id);
  return type && canPilotFly(pilot.current_rating, type.category, type.engine_count, type.size) ? null : 'PILOT_RATING';
};

/** Makes all the changes, or none if one of them fails. */
export const changeSeats = (context: EndpointContext, wishes: readonly SeatWish[]): SeatChange | readonly SeatFailure[] => {
  const { game, reference } = context;
  const failures = wishes.flatMap((wish) => {
    const code = whyNot(context, wish, wishes);
    return code ? [{ aircraftId: wish.aircraftId, code }] : [];
  });
  if (failures.length > 0) return failures;

  // Seats that already have the wanted holder drop out here and cause neither cost nor travel.
  const changed = wishes.filter((wish) => (holderOf(context, wish)?.instance_id ?? null) !== wish.pilotId);
  // Holders must be collected before anybody is unassigned, because `holderOf` would no longer
  // find them afterwards.
  const leaving = changed.flatMap((wish) => holderOf(context, wish) ?? []);
  // `from` keeps the old airport, because boarding overwrites `location_icao` and the list of
  // travellers is worked out later.
  const boarding = changed.flatMap((wish) => {
    const pilot = game.employees.find(({ instance_id }) => instance_id === wish.pilotId);
    const aircraft = game.aircraft.find(({ instance_id }) => instance_id === wish.aircraftId);
    return pilot && aircraft ? [{ pilot, aircraft, slot: wish.slot, from: pilot.location_icao }] : [];
  });
  const cost = boarding
    .map(({ from, aircraft }) => calculateRelocationCost(distanceBetween(reference, from, aircraft.location_icao)))
    .reduce((sum, one) => sum + one, 0);
  // The total is checked before the first change, so a refusal leaves all seats as they were. A
  // balance equal to the cost is enough.
  if (cost > 0 && game.economy.balance < cost) return [{ aircraftId: null, code: 'INSUFFICIENT_FUNDS' }];

  if (cost > 0) context.pay(cost, 'STAFF_MOVE');
  // Leaving comes before boarding. When captain and copilot swap seats, both are in both lists,
  // and the reverse order would clear their new seats.
  leaving.forEach(unassign);
  for (const { pilot, aircraft, slot } of boarding) {
    // Also frees a pilot who comes from ground work or from an aircraft that no wish mentions.
    unassign(pilot);
    pilot.status = 'ASSIGNED';
    pilot.assigned_aircraft_instance_id = aircraft.instance_id;
    pilot.pilot_slot = slot;
    pilot.location_icao = aircraft.location_icao;
  }
  const travellers = boarding.flatMap(({ pilot, from }) => (from === pilot.location_icao ? [] : pilot));
  // The set keeps a pilot who leaves one seat and boards another from being listed twice.
  return {
    employees: [...new Set([...leaving, ...boarding.map(({ pilot }) => pilot)])],
    movement: describeStaffMovement(travellers),
    cost,
  };
};

/** Returns where the travellers are now, or null when nobody has travelled. */
export const describeStaffMovement = (travellers: readonly Employee[]): ServerMovement | null => {
  const employees = travellers.flatMap(({ instance_id, location_icao }) => (location_icao ? { instance_id, location_icao } : []));
  const [first] = employees;
  // The destination is the first traveller's airport. Each entry in `employees` carries its own
  // location, since a batch can send pilots to different airports.
  return first ? { cause: 'STAFF_MOVE', destination_icao: first.location_icao, user: null, aircraft: [], employees } : null;
};
