/**
 * Lists what the server's reply must contain, for each request that changes the company. A reply is written into the save as it
 * is, so an incomplete one isn't used at all: its request stays open, and is sent again.
 */
import { buildSpentCoupons } from '../../rules/records/missionCoupons.ts';
import {
  aircraft,
  company,
  crewMissionSession,
  economy,
  employee,
  inventory,
  movement,
  roster,
} from '../../rules/records/server/companyShapes.ts';
import {
  absentOr,
  dateTime,
  either,
  fields,
  fits,
  list,
  listOf,
  notUndefined,
  nullOr,
  number,
  oneOf,
  record,
  type Shape,
  nonEmptyText as text,
  trueOrFalse,
  unfitValueMarker,
} from '../../rules/valueShapes.ts';
import { validateRewardMails } from '../save/mailbox/storedServerMails.ts';
import { validatePaidNameChange } from './nameChangeReceipt.ts';

const textOrNull = nullOr(text);
const accepts =
  (check: (value: unknown) => void): Shape<unknown> =>
  (value) => {
    try {
      check(value);
      return value;
    } catch {
      // `check` throws when the value is invalid, or can't be read.
      return unfitValueMarker;
    }
  };
const both =
  (...shapes: readonly Shape<unknown>[]): Shape<unknown> =>
  (value) =>
    shapes.every((shape) => fits(shape, value)) ? value : unfitValueMarker;

const loan = fields({ economy, loan: fields({ amount: number }) });

/** The reply to calls that add or use training manuals. `economy` is null when no money was spent. */
const manual = fields({ employees: roster, training_manual: number, economy: nullOr(economy) });

const discovery = { discovery_xp: number, discovery_airport_icao: textOrNull };
const timedByClick = fields({ time_policy: oneOf('COMPLETE_CLICK_V1') });
const times = fields({ flight_time_sec: number, credited_sec: number });
const isFlownTime = (settlement: unknown): boolean =>
  fits(times, settlement) &&
  Number.isInteger(settlement.flight_time_sec) &&
  settlement.flight_time_sec >= 0 &&
  settlement.credited_sec === settlement.flight_time_sec;
const careerTotals = fields({
  total_flights: number,
  total_distance_nm: number,
  total_flight_sec: number,
  total_earnings: number,
});

const settledFlight: Shape<unknown> = (data) => {
  if (!fits(record, data)) return unfitValueMarker;
  const { settlement, career } = data;
  const isTimed = !fits(timedByClick, settlement) || (isFlownTime(settlement) && fits(careerTotals, career));
  return isTimed ? flight(data) : unfitValueMarker;
};
const flight = fields({
  economy,
  settlement: fields(discovery),
  aircraft: listOf(aircraft),
  visited_airports: listOf(text),
  crew_growth: list,
  movement: nullOr(movement),
  lease_returned: trueOrFalse,
});

/** What each reply must contain, by the name of the call in `changes.ts`. */
export const replyShapes = {
  accountRename: both(accepts(validatePaidNameChange), fields({ economy })),
  resetGame: fields({ reset_at: text, reset_count: number }),
  newGame: fields({ economy, aircraft_instance_id: text, employee_instance_id: text }),

  missionSignOffers: fields({ dep: record, generated_at: text, offers: list, rejected: list }),
  missionLeaseBind: fields({
    bound: trueOrFalse,
    lease_due_at: textOrNull,
    inventory: absentOr(inventory),
    terminal: oneOf(undefined, 'CANCELLED', 'COLLECTED'),
    acceptance: absentOr(
      fields({
        offer_id: text,
        aircraft_instance_id: text,
        request_id: text,
        accepted_at: dateTime,
        ...buildSpentCoupons(() => textOrNull),
      }),
    ),
  }),
  missionLeaseAbandon: fields({ returned: trueOrFalse }),
  missionCrash: fields({
    economy,
    offer_id: text,
    failure_reason: oneOf('CRASH'),
    reputation_delta: (value) => (fits(number, value) && value >= -7 && value <= 0 ? value : unfitValueMarker),
    returned: trueOrFalse,
    competitive: absentOr(fields({ contract_id: text, contract: nullOr(record) })),
  }),
  missionConsumeItems: fields({ offer_id: text, inventory, ...buildSpentCoupons(() => textOrNull) }),
  missionPrepareComplete: fields({ offer_id: text, status: oneOf('READY', 'COLLECTED'), settlement: nullOr(record) }),
  missionComplete: settledFlight,
  missionMaintenanceComplete: settledFlight,

  loanBorrow: loan,
  loanRepay: loan,
  settleWeek: either(
    fields({ economy, settled: oneOf(true), settlement: record }),
    fields({ economy, settled: oneOf(false), reason: oneOf('not_due', 'already_settled') }),
  ),

  importEconomy: fields({ economy, import: record }),
  importAircraft: fields({ imported: list, aircraft: listOf(aircraft) }),
  importEmployees: fields({ imported: list, employees: roster }),
  importState: fields({ company, inventory, import: record }),

  purchaseAircraft: fields({ aircraft, economy, purchase: record, mechanics: list }),
  sellAircraft: fields({ economy, sale: fields({ instance_id: text }), employees: roster }),
  leaseAircraft: fields({ aircraft, economy, lease: record }),
  returnLeasedAircraft: fields({ instance_id: text }),
  renewLeasedAircraft: fields({
    aircraft,
    economy,
    lease: fields({ txn_id: text, lease_due_at: text, weekly_fee: number }),
  }),
  marketUsedPurchase: fields({ aircraft, economy, breakdown: record, mechanics: list }),
  shopBuy: fields({ economy, purchase: record, shop: record, inventory }),
  inventorySell: fields({ economy, sale: record, inventory }),
  inventorySellAll: fields({ economy, sale: fields({ items: list, total: number }), inventory }),

  aiMissionStart: fields({ session: crewMissionSession }),
  aiMissionCancel: fields({ session: crewMissionSession }),
  aiMissionCollect: fields({
    economy,
    session_id: text,
    settlement: record,
    employees: roster,
    aircraft: nullOr(aircraft),
    movement: nullOr(movement),
    lease_returned: trueOrFalse,
    inventory,
    drops: list,
    ai_missions_done: number,
  }),
  aiMissionReturnHub: fields({ aircraft, transit: fields({ instance_id: text, to_icao: text, arrives_at: text }) }),

  gachaRoll: fields({ economy, rolls: list, employees: roster, pity: record }),
  enhanceEmployee: fields({ economy, employee, enhance: record }),
  employeeFire: fields({ instance_id: text, cancelled_ai_session_ids: listOf(text), employees: roster }),
  employeeAssign: fields({ employees: roster, economy: notUndefined, relocation: notUndefined, movement: nullOr(movement) }),
  employeeAssignBatch: fields({ employees: roster, economy: notUndefined, movement: nullOr(movement) }),
  convertCard: manual,
  convertAllCards: manual,
  promoteManual: manual,
  rerollSkill: manual,
  hireContract: fields({ economy, contract: record, employees: roster }),
  employeeBonus: fields({ economy, bonus: fields({ loyalty: number }) }),

  hubDesignate: fields({ economy, company, transfer: record }),
  officeUpgrade: fields({ economy, company, upgrade: record }),

  relocateAircraft: fields({
    aircraft,
    economy,
    relocation: fields({ instance_id: text, to_icao: text, arrives_at: text }),
  }),
  transitArrive: fields({
    aircraft,
    arrival: fields({ instance_id: text, to_icao: text }),
    employees: roster,
    movement: nullOr(movement),
  }),
  travel: fields({ economy, travel: fields({ to_icao: text }), movement, current_airport_icao: textOrNull }),
  craftAircraft: fields({ economy, craft: fields({ instance_id: text }) }),
  craftGrade: fields({ aircraft, instance_id: text, craft_grade: textOrNull }),
  checkRidePay: fields({ economy, check_ride: fields({ rating_index: number }) }),
  checkRideGrant: fields({
    economy,
    rating: record,
    pilot_rating_index: number,
    special_granted: number,
    movement: nullOr(movement),
  }),

  maintenanceStart: fields({ aircraft, economy, session: crewMissionSession }),
  maintenanceComplete: fields({
    aircraft,
    session: crewMissionSession,
    employees: roster,
    mechanics: list,
    life_extended_to: number,
    inventory,
  }),
  maintenanceCancel: fields({ aircraft, economy, session: crewMissionSession, refund: number }),

  airportReport: fields({ created: trueOrFalse, already_reported: trueOrFalse }),
  feedbackSubmit: fields({ accepted: oneOf(true) }),
  rewardMailClaim: fields({
    economy,
    mail: both(
      fields({ claimed_at: text }),
      accepts((mail) => validateRewardMails([mail])),
    ),
  }),
} satisfies Readonly<Record<string, Shape<unknown>>>;
