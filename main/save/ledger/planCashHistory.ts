/** What the server's replies say of money, as rows of the cash ledger. */
import { type Fields, fieldsOf, isNumber, numberOrText, textOf } from '../untypedFields.ts';
import { ratingName } from './cashDescriptions.ts';

/**
 * A row comes either from the reply to one operation, through `planCashHistory`, or from one entry
 * of `lease_renewals`, through `planLeaseRenewalHistory`. Its key starts with `txn:`, `ai:` or
 * `request:`, which keeps ids of different origin apart.
 */
export interface CashEntry {
  /** Names the movement of money itself, so that a repeated reply adds no second row. */
  readonly source_key: string;
  readonly type: string;
  /** Income positive, expense negative. */
  readonly amount: number;
  /**
   * For an operation this is `economy.balance` of the reply; a lease renewal brings its own
   * figure.
   */
  readonly balance_after: number;
  /** A main part, and after a "|" a detail. May begin with the server's id of an aircraft or employee. */
  readonly description: string;
  /** Absent: now. */
  readonly created_at?: string;
}

/**
 * What `movementOf` reads from a reply before the amount is checked. `planCashHistory` makes that
 * check in one place for every path.
 */
interface Movement {
  readonly type: string;
  /** Not a number where the reply is not understood. */
  readonly amount: unknown;
  readonly description: string;
  /** Empty where the request is the only thing that names the movement. */
  readonly sourceKey: string;
}

/** Null when the operation moved no money. */
export const planCashHistory = (path: string, raw: unknown, requestId: string): CashEntry | null => {
  const reply = fieldsOf(raw);
  const balance = fieldsOf(reply.economy).balance;
  // Without a request id nothing is planned, even for a movement that has a key of its own. Lease
  // renewals don't pass through here, so they need neither the id nor `economy`.
  if (!requestId || !isNumber(balance)) return null;
  const movement = movementOf(path, reply);
  // Amounts that `notNegative` or `negated` turned into null end here. So does a cost of 0: it
  // becomes -0, and -0 === 0 is true.
  if (!movement || !isNumber(movement.amount) || movement.amount === 0) return null;
  // The request id is only the fallback key, for example `request:r1`. A repeated reply is then
  // recognised only if it comes with the same request id.
  return {
    source_key: movement.sourceKey || `request:${requestId}`,
    type: movement.type,
    amount: movement.amount,
    balance_after: balance,
    description: movement.description,
  };
};

/** The leases that the server has renewed. Any reply may tell of them, and more than one does. */
export const planLeaseRenewalHistory = (raw: unknown): CashEntry[] => {
  const { lease_renewals } = fieldsOf(raw);
  // `planRenewal` returns a list of one row or none, so `flatMap` drops an unusable entry and
  // keeps the others.
  return Array.isArray(lease_renewals) ? lease_renewals.flatMap(planRenewal) : [];
};

const planRenewal = (raw: unknown): CashEntry[] => {
  // `created_at` stays in the rest object, so that its name is free for the checked text below.
  const { txn_id, aircraft_instance_id, delta, balance_after, ...renewal } = fieldsOf(raw);
  const source_key = transactionKey(txn_id);
  const description = textOf(aircraft_instance_id);
  const created_at = textOf(renewal.created_at);
  // A renewal has no fallback for a missing value, so one gap drops the entry. Only a real charge
  // counts: a delta of -40 gives a row, a delta of 0 doesn't.
  if (!source_key || !description || !created_at || !isNumber(delta) || delta >= 0 || !isNumber(balance_after)) return [];
  return [{ source_key, type: 'AIRCRAFT_LEASE_RENEWAL', amount: delta, balance_after, description, created_at }];
};

/**
 * Chooses by the exact path which part of the reply holds the money, and whether it is income or
 * expense. A null means that no row is due; an amount that isn't a number has the same effect
 * later, in `planCashHistory`.
 */
const movementOf = (path: string, reply: Fields): Movement | null => {
  const part = (name: string): Fields => fieldsOf(reply[name]);
  switch (path) {
    case '/v1/account/rename': {
      const { target, cost, txn_id } = part('change');
      if (target === 'nickname') return expense('NICKNAME_CHANGE', cost, '', transactionKey(txn_id));
      if (target === 'company_name') return expense('COMPANY_NAME_CHANGE', cost, '', transactionKey(txn_id));
      return null;
    }
    case '/v1/economy/loan/borrow':
      return income('LOAN_TAKEN', part('loan').amount);
    case '/v1/economy/loan/repay':
      return expense('LOAN_REPAID', part('loan').amount);
    case '/v1/economy/settle-week': {
      const { total, txn_id } = part('settlement');
      // Only a literal `true` counts as settled; any other value gives no row.
      return reply.settled === true ? expense('SETTLEMENT', total, '', transactionKey(txn_id)) : null;
    }
    case '/v1/missions/complete': {
      const { net_earned, session_id, txn_id } = part('settlement');
      const key = transactionKey(txn_id);
      // `signed` lets a negative `net_earned` through, which `income` would turn into null.
      // Without a transaction id there is no row, rather than one under the request's key.
      return key ? signed('MISSION_REWARD', net_earned, textOf(session_id), key) : null;
    }
    case '/v1/ai-missions/collect': {
      const session = textOf(reply.session_id);
      // The key comes from the session, so collecting session `s1` under two different request ids
      // still gives the one key `ai:s1`.
      return session ? signed('AI_MISSION_REWARD', part('settlement').net_earned, session, `ai:${session}`) : null;
    }
    case '/v1/aircraft/sell':
      return income('AIRCRAFT_SELL', part('sale').price, part('sale').instance_id);
    case '/v1/market/used/purchase':
      return expense('AIRCRAFT_BUY_USED', part('breakdown').total, part('aircraft').aircraft_type_id);
    case '/v1/shop/buy':
      return expense('ITEM_BUY', part('purchase').price, part('purchase').item_id);
    case '/v1/inventory/sell':
    case '/v1/inventory/sell-all':
      return income('ITEM_SELL', part('sale').total, part('sale').item_id);
    case '/v1/office/upgrade': {
      const { cost, from_level, to_level } = part('upgrade');
      return expense('OFFICE_UPGRADE', cost, change(from_level, to_level));
    }
    case '/v1/hubs/designate': {
      const { amount, is_refund, icao } = part('transfer');
      // The reply gives the direction apart from the amount: 300 is booked as -300, or as 300 when
      // `is_refund` is true.
      return signed('HUB_TRANSFER', is_refund === true ? amount : negated(amount), icao);
    }
    case '/v1/aircraft/purchase':
      // The aircraft type is read from `purchase`, but the registration from `aircraft`. For a
      // lease, both come from `aircraft`.
      return expense('AIRCRAFT_PURCHASE', part('purchase').price, typeAndMark(part('purchase'), part('aircraft')));
    case '/v1/aircraft/lease':
      return expense('AIRCRAFT_LEASE', part('lease').weekly_fee, typeAndMark(part('aircraft'), part('aircraft')));
    case '/v1/maintenance/start':
      return expense('MAINTENANCE', part('session').cost, part('session').aircraft_instance_id);
    case '/v1/maintenance/cancel':
      return income('MAINTENANCE_REFUND', reply.refund, part('session').aircraft_instance_id);
    case '/v1/operations/relocate': {
      const { cost, to_icao } = part('relocation');
      return expense('AIRCRAFT_RELOCATION', cost, route(part('aircraft').location_icao, to_icao));
    }
    case '/v1/operations/travel': {
      const { cost, to_icao, with_aircraft } = part('travel');
      return expense(with_aircraft ? 'TRAVEL_FUEL' : 'TRAVEL', cost, to_icao);
    }
    case '/v1/employees/hire-contract': {
      // The roster may hold more people than the one who signed.
      const [hired, ...others] = Array.isArray(reply.employees) ? reply.employees : [];
      return expense('HIRE_CONTRACT', part('contract').fee, others.length === 0 ? fieldsOf(hired).instance_id : '');
    }
    case '/v1/employees/assign': {
      const { cost, from_icao, to_icao } = part('relocation');
      return expense('EMPLOYEE_RELOCATION', cost, route(from_icao, to_icao));
    }
    case '/v1/employees/assign-batch':
      // The cost stands at the top level of the reply and covers the whole batch, so there is one
      // row without a description.
      return expense('EMPLOYEE_RELOCATION', reply.relocation_cost);
    case '/v1/employees/reroll-skill': {
      const { money_cost, instance_id, txn_id } = part('result');
      const key = transactionKey(txn_id);
      return key ? expense('EMPLOYEE_SKILL_REROLL', money_cost, instance_id, key) : null;
    }
    case '/v1/employees/promote-manual': {
      const { money_cost, txn_id } = part('result');
      const key = transactionKey(txn_id);
      return key ? expense('EMPLOYEE_PROMOTION', money_cost, '', key) : null;
    }
    case '/v1/operations/craft':
      return expense('AIRCRAFT_CRAFT', part('craft').cost, part('craft').aircraft_type_id);
    case '/v1/operations/check-ride/pay': {
      const { fee, rating_index, already_paid } = part('check_ride');
      return already_paid === true ? null : expense('CHECK_RIDE_FEE', fee, ratingName(rating_index));
    }
    case '/v1/operations/employee-bonus':
      return expense('EMPLOYEE_BONUS', part('bonus').amount, part('bonus').instance_id);
    case '/v1/employees/enhance': {
      const { money_cost, instance_id, from_tier, to_tier } = part('enhance');
      // The id must come first, before the "|", because that main part is what gets replaced by a
      // name later. An example is `<id> | 1 → 2`.
      return expense('EMPLOYEE_ENHANCE', money_cost, `${textOf(instance_id)} | ${change(from_tier, to_tier)}`);
    }
    case '/v1/operations/dev-grant':
      return signed('DEV_GRANT', part('grant').balance_delta);
    default:
      return null;
  }
};

/**
 * Passes the amount on unchecked and with its sign. `income` and `expense` build on it and add the
 * check for negative values.
 */
const signed = (type: string, amount: unknown, description: unknown = '', sourceKey = ''): Movement => ({
  type,
  amount,
  description: textOf(description),
  sourceKey,
});

const income = (type: string, amount: unknown, description: unknown = '', sourceKey = ''): Movement =>
  signed(type, notNegative(amount), description, sourceKey);

/**
 * The check has to come before the change of sign: a cost of 90 becomes -90, while -5 becomes null
 * and stays null. In the other order, each valid cost would be refused.
 */
const expense = (type: string, cost: unknown, description: unknown = '', sourceKey = ''): Movement =>
  signed(type, negated(notNegative(cost)), description, sourceKey);

/** Nobody can say what an income or a cost below 0 means. */
const notNegative = (amount: unknown): unknown => (isNumber(amount) && amount >= 0 ? amount : null);

const negated = (amount: unknown): unknown => (isNumber(amount) ? -amount : null);

/** Empty without a transaction. */
const transactionKey = (id: unknown): string => (textOf(id) ? `txn:${textOf(id)}` : '');

/**
 * A missing end is left out together with the arrow, so a route with only one known place is just
 * that place.
 */
const route = (from: unknown, to: unknown): string => [textOf(from), textOf(to)].filter(Boolean).join(' → ');

const typeAndMark = ({ aircraft_type_id }: Fields, { registration }: Fields): string =>
  [textOf(aircraft_type_id), textOf(registration)].filter(Boolean).join(' · ');

/**
 * Unlike in `route`, the arrow stays even if one side is empty.
 */
const change = (from: unknown, to: unknown): string => `${numberOrText(from)} → ${numberOrText(to)}`;
