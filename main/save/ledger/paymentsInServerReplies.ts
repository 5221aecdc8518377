/** Reads from each kind of server reply how much money has moved, and for what. */
import { ledgerEntryKeyBuilders } from '../../../rules/ledgerEntryKeyBuilders.ts';
import { type Fields, fieldsOf, isNumber, numberOrTextAsText, textOrEmpty } from '../../readUntypedValues.ts';
import { ratingName } from './cashDescriptions.ts';

interface Payment {
  readonly type: string;
  /** Positive for income, negative for an expense. If this isn't a number, the reply couldn't be understood. */
  readonly amount: unknown;
  readonly description: string;
  /** A key that identifies this payment. If it is empty, the id of the request is used instead. */
  readonly sourceKey: string;
}

/**
 * Reads a payment from a reply, or returns null when no money moved. `part` returns the fields of the named part of the
 * reply, or no fields when the part is missing.
 */
export type PaymentReader = (part: (name: string) => Fields, reply: Fields) => Payment | null;

const signed = (type: string, amount: unknown, description: unknown = '', sourceKey = ''): Payment => ({
  type,
  amount,
  description: textOrEmpty(description),
  sourceKey,
});

const income = (type: string, amount: unknown, description: unknown = ''): Payment =>
  signed(type, notNegative(amount), description);

const expense = (type: string, cost: unknown, description: unknown = '', sourceKey = ''): Payment =>
  signed(type, negated(notNegative(cost)), description, sourceKey);

/** Returns null for a negative income or cost, because such a reply makes no sense. */
const notNegative = (amount: unknown): unknown => (isNumber(amount) && amount >= 0 ? amount : null);

const negated = (amount: unknown): unknown => (isNumber(amount) ? -amount : null);

/** Returns the ledger's key for the transaction with this id, or an empty string when the id is missing. */
export const transactionKey = (id: unknown): string =>
  textOrEmpty(id) ? ledgerEntryKeyBuilders.transaction(textOrEmpty(id)) : '';

const route = (from: unknown, to: unknown): string => [textOrEmpty(from), textOrEmpty(to)].filter(Boolean).join(' → ');

const typeAndMark = ({ aircraft_type_id }: Fields, { registration }: Fields): string =>
  [textOrEmpty(aircraft_type_id), textOrEmpty(registration)].filter(Boolean).join(' · ');

const change = (from: unknown, to: unknown): string => `${numberOrTextAsText(from)} → ${numberOrTextAsText(to)}`;

export const paymentReaders = {
  rename: (part) => {
    const { target, cost, txn_id } = part('change');
    const type = { nickname: 'NICKNAME_CHANGE', company_name: 'COMPANY_NAME_CHANGE' }[textOrEmpty(target)];
    return type ? expense(type, cost, '', transactionKey(txn_id)) : null;
  },
  loanTaken: (part) => income('LOAN_TAKEN', part('loan').amount),
  loanRepaid: (part) => expense('LOAN_REPAID', part('loan').amount),
  week: (part, { settled }) => {
    const { total, txn_id } = part('settlement');
    return settled === true ? expense('SETTLEMENT', total, '', transactionKey(txn_id)) : null;
  },
  flight: (part) => {
    const { net_earned, session_id, txn_id } = part('settlement');
    const key = transactionKey(txn_id);
    return key ? signed('MISSION_REWARD', net_earned, textOrEmpty(session_id), key) : null;
  },
  crewFlight: (part, { session_id }) => {
    const session = textOrEmpty(session_id);
    return session
      ? signed('AI_MISSION_REWARD', part('settlement').net_earned, session, ledgerEntryKeyBuilders.crewFlight(session))
      : null;
  },

  aircraftSold: (part) => income('AIRCRAFT_SELL', part('sale').price, part('sale').instance_id),
  usedAircraft: (part) => expense('AIRCRAFT_BUY_USED', part('breakdown').total, part('aircraft').aircraft_type_id),
  newAircraft: (part) => expense('AIRCRAFT_PURCHASE', part('purchase').price, typeAndMark(part('purchase'), part('aircraft'))),
  lease: (part) => expense('AIRCRAFT_LEASE', part('lease').weekly_fee, typeAndMark(part('aircraft'), part('aircraft'))),
  aircraftBuilt: (part) => expense('AIRCRAFT_CRAFT', part('craft').cost, part('craft').aircraft_type_id),
  itemBought: (part) => expense('ITEM_BUY', part('purchase').price, part('purchase').item_id),
  itemsSold: (part) => income('ITEM_SELL', part('sale').total, part('sale').item_id),
  maintenance: (part) => expense('MAINTENANCE', part('session').cost, part('session').aircraft_instance_id),
  maintenanceRefund: (part, { refund }) => income('MAINTENANCE_REFUND', refund, part('session').aircraft_instance_id),

  office: (part) => {
    const { cost, from_level, to_level } = part('upgrade');
    return expense('OFFICE_UPGRADE', cost, change(from_level, to_level));
  },
  hub: (part) => {
    const { amount, is_refund, icao } = part('transfer');
    return signed('HUB_TRANSFER', is_refund === true ? amount : negated(amount), icao);
  },
  relocation: (part) => {
    const { cost, to_icao } = part('relocation');
    return expense('AIRCRAFT_RELOCATION', cost, route(part('aircraft').location_icao, to_icao));
  },
  journey: (part) => {
    const { cost, to_icao, with_aircraft } = part('travel');
    return expense(with_aircraft ? 'TRAVEL_FUEL' : 'TRAVEL', cost, to_icao);
  },
  checkRide: (part) => {
    const { fee, rating_index, already_paid } = part('check_ride');
    return already_paid === true ? null : expense('CHECK_RIDE_FEE', fee, ratingName(rating_index));
  },

  hired: (part, { employees }) => {
    // If the reply lists several employees, it doesn't tell which one was hired, so the description stays empty.
    const [hired, ...others] = Array.isArray(employees) ? employees : [];
    return expense('HIRE_CONTRACT', part('contract').fee, others.length === 0 ? fieldsOf(hired).instance_id : '');
  },
  employeeMoved: (part) => {
    const { cost, from_icao, to_icao } = part('relocation');
    return expense('EMPLOYEE_RELOCATION', cost, route(from_icao, to_icao));
  },
  crewsMoved: (_part, { relocation_cost }) => expense('EMPLOYEE_RELOCATION', relocation_cost),
  skill: (part) => {
    const { money_cost, instance_id, txn_id } = part('result');
    const key = transactionKey(txn_id);
    return key ? expense('EMPLOYEE_SKILL_REROLL', money_cost, instance_id, key) : null;
  },
  promotionByManuals: (part) => {
    const { money_cost, txn_id } = part('result');
    const key = transactionKey(txn_id);
    return key ? expense('EMPLOYEE_PROMOTION', money_cost, '', key) : null;
  },
  promotion: (part) => {
    const { money_cost, instance_id, from_tier, to_tier } = part('enhance');
    return expense('EMPLOYEE_ENHANCE', money_cost, `${textOrEmpty(instance_id)} | ${change(from_tier, to_tier)}`);
  },
  bonus: (part) => expense('EMPLOYEE_BONUS', part('bonus').amount, part('bonus').instance_id),
} satisfies Readonly<Record<string, PaymentReader>>;
