/** Sends aircraft to the workshop and back. Skilled mechanics can also lengthen an aircraft's life, or find items. */
import { randomUUID } from 'node:crypto';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { getMechanicSkillProduct } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { calcMaintenanceRemaining, getMaintenanceIntervalHours } from '../../rules/fleet/maintenanceInterval.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { isDue } from '../dueTimes.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addItems, spendCoupon } from '../inventory.ts';
import type { Aircraft, PlayerGameState } from '../playerGameState.ts';
import { pickRandomByWeight } from '../randomPick.ts';
import { conflict, refuseIfMissing, tooEarlyRequest } from '../refusals.ts';
import { addMechanicXp, hubMechanics } from '../staff/mechanics.ts';
import type { StaffMember } from '../staff/staffMembers.ts';
import { findAircraft, findAircraftWithoutUnpaidFlight } from './fleet.ts';
import { createMaintenanceQuote } from './maintenanceQuote.ts';

type Session = PlayerGameState['maintenance'][number];

/** An aircraft that has flown fewer hours since its last maintenance needs none. The hangar's screen uses the same limit. */
const LEAST_HOURS = 0.5;
const MONTH_MS = 30 * 86_400_000;

/** Returns the mechanics who work on the aircraft. There are none outside the hub. */
const mechanicsFor = (context: EndpointContext, { location_icao }: Aircraft): StaffMember[] =>
  location_icao === context.game.company.hub?.icao ? hubMechanics(context) : [];

/**
 * Returns the random number that decides whether the work is done at once. It stays the same until the aircraft flies again.
 * Otherwise players could cancel and start again until they are lucky.
 */
const drawLuck = ({ recordStore, rng }: EndpointContext, { instance_id, hobbs_hours }: Aircraft): number => {
  const draws = recordStore<{ readonly hobbs_hours: number; readonly luck: number }>('instant maintenance');
  const drawn = draws.get(instance_id);
  if (drawn?.hobbs_hours === hobbs_hours) return drawn.luck;
  const luck = rng();
  draws.put(instance_id, { hobbs_hours, luck });
  return luck;
};

interface Order {
  /** The coupons spent on this maintenance. The player gets them back when it is cancelled. */
  readonly itemIds: readonly string[];
  /**
   * The aircraft's flight hours when the work began. They can rise during the work, because the player can still fly a mission
   * that was accepted before.
   */
  readonly hobbs_hours?: number;
}

const ordersOf = ({ recordStore }: EndpointContext) => recordStore<Order>('maintenance coupons');

const needsNone = ({ hobbs_hours, last_maintenance_hobbs }: Aircraft, category: string): boolean =>
  calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_hobbs?.toFixed(2)).usedH < LEAST_HOURS;

type Start = 'POST /v1/maintenance/start';

export const startMaintenance = (context: EndpointContext, wish: ServerRequest<Start>): ServerReplyData<Start> => {
  const { game, reference, now, time } = context;
  // The last flight must be paid first, because the server adds a flight's hours to the aircraft's wear only when it pays the
  // flight.
  const aircraft = findAircraftWithoutUnpaidFlight(context, wish.aircraft_instance_id);
  const type = refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE');
  if (isWornOut(aircraft)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  if (needsNone(aircraft, type.category)) throw conflict('MAINTENANCE_NOT_NEEDED');

  const mechanics = mechanicsFor(context, aircraft);
  const coupons = {
    cost: spendCoupon(context, wish.cost_item_id, 'MAINT_COST_DISCOUNT'),
    time: spendCoupon(context, wish.time_item_id, 'MAINT_TIME_DISCOUNT'),
  };
  const planned = createMaintenanceQuote(type, mechanics, coupons);
  if (planned.cost > 0) context.pay(planned.cost, 'MAINTENANCE');
  const instant = drawLuck(context, aircraft) < planned.instantChance;
  // Work that is done at once needs no coupon for faster work, so the player gets it back.
  const quote = instant ? createMaintenanceQuote(type, mechanics, { ...coupons, time: 0 }) : planned;
  if (instant && wish.time_item_id) addItems(context, [wish.time_item_id]);
  const session: Session = {
    session_id: randomUUID(),
    aircraft_instance_id: aircraft.instance_id,
    status: 'ACTIVE',
    started_at: time,
    due_at: new Date(now + (instant ? 0 : quote.durationSec * 1000)).toISOString(),
    cost: quote.cost,
    duration_sec: quote.durationSec,
    instant,
    due: instant,
  };
  const itemIds = [wish.cost_item_id, instant ? null : wish.time_item_id].flatMap((id) => id ?? []);
  ordersOf(context).put(session.session_id, { itemIds, hobbs_hours: aircraft.hobbs_hours });
  aircraft.maintenance_status = 'IN_MAINTENANCE';
  // Keeps finished maintenance for a month, because the answers to repeated requests contain it.
  game.maintenance = game.maintenance.filter(({ status, due_at }) => status === 'ACTIVE' || Date.parse(due_at) > now - MONTH_MS);
  game.maintenance.push(session);
  return { economy: game.economy, aircraft, session, quote, ...(itemIds.length > 0 && { inventory: game.inventory }) };
};

export const markDueMaintenance = ({ game, now }: EndpointContext): void => {
  for (const session of game.maintenance) session.due = isDue(session.due_at, now);
};

const activeSession = ({ game }: EndpointContext, sessionId: string): Session => {
  const session = refuseIfMissing(game.maintenance.find(({ session_id }) => session_id === sessionId));
  if (session.status !== 'ACTIVE') throw conflict('SESSION_NOT_ACTIVE', { status: session.status });
  return session;
};

/**
 * Lengthens the aircraft's life by the mechanics' skill, and returns the hours gained. In total, the life can grow by a fifth at
 * most.
 */
const extendLife = ({ reference }: EndpointContext, aircraft: Aircraft, mechanics: readonly StaffMember[]): number => {
  const type = reference.aircraft.getById(aircraft.aircraft_type_id);
  const longest = (type?.total_life_hours ?? aircraft.max_life_hours) * 1.2;
  const gain = getMaintenanceIntervalHours(type?.category) * (getMechanicSkillProduct(mechanics, 'M02', 'extend') - 1);
  const hours = Math.round(Math.max(0, Math.min(gain, longest - aircraft.max_life_hours)) * 100) / 100;
  aircraft.max_life_hours += hours;
  aircraft.remaining_life_hours += hours;
  return hours;
};

/** The items that mechanics can find: how likely each kind is, and the skill that raises the chance. */
const finds = [
  { kind: 'GENERAL', chance: 0.1, skillId: 'M03' },
  { kind: 'BLUEPRINT', chance: 0.02, skillId: 'M04' },
] as const;

const findItems = ({ reference, rng }: EndpointContext, mechanics: readonly StaffMember[]) =>
  finds.flatMap(({ kind, chance, skillId }) => {
    const luck = rng();
    if (luck >= chance + sumCrewSkill(mechanics, skillId)) return [];
    const known = reference.items.getAll().filter(({ item_type, in_use }) => item_type === kind && in_use === 1);
    const item = pickRandomByWeight(known, ({ drop_weight }) => drop_weight, rng);
    return item ? [{ itemId: item.item_id, source: luck < chance ? 'MAINTENANCE' : skillId }] : [];
  });

const WORK_XP = 20;

export const completeMaintenance = (
  context: EndpointContext,
  sessionId: string,
): ServerReplyData<'POST /v1/maintenance/complete'> => {
  const { game, now } = context;
  const session = activeSession(context, sessionId);
  if (!isDue(session.due_at, now)) throw tooEarlyRequest();
  const aircraft = findAircraft(context, session.aircraft_instance_id);
  const mechanics = mechanicsFor(context, aircraft);
  session.status = 'COMPLETED';
  aircraft.maintenance_status = 'NONE';
  aircraft.last_maintenance_hobbs = ordersOf(context).get(sessionId)?.hobbs_hours ?? aircraft.hobbs_hours;
  const life_extended_hours = extendLife(context, aircraft, mechanics);
  const items = findItems(context, mechanics);
  const drops = items.map(({ itemId }) => itemId);
  addItems(context, drops);
  const trained = addMechanicXp(context, mechanics, WORK_XP);
  return {
    aircraft,
    session,
    employees: game.employees.filter(({ instance_id }) => trained.some((one) => one.instance_id === instance_id)),
    mechanics: trained,
    life_extended_to: aircraft.max_life_hours,
    life_extended_hours,
    inventory: game.inventory,
    drops,
    drop_details: items.map(({ source }) => ({ source })),
  };
};

/** Cancels the maintenance, and gives back the money and the coupons that were spent on it. */
export const cancelMaintenance = (
  context: EndpointContext,
  sessionId: string,
): ServerReplyData<'POST /v1/maintenance/cancel'> => {
  const { game } = context;
  const session = activeSession(context, sessionId);
  const aircraft = findAircraft(context, session.aircraft_instance_id);
  const { itemIds = [] } = ordersOf(context).get(sessionId) ?? {};
  session.status = 'CANCELLED';
  aircraft.maintenance_status = 'NONE';
  addItems(context, itemIds);
  context.book(session.cost, 'MAINTENANCE_REFUND');
  return {
    economy: game.economy,
    aircraft,
    session,
    refund: session.cost,
    ...(itemIds.length > 0 && { inventory: game.inventory }),
  };
};
