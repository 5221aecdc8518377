/**
 * Lists what the server's reply must contain, for each request that changes the company. A reply is written into the save as it
 * is, so an incomplete one isn't used at all: its request stays open, and is sent again.
 */
import { buildSpentCoupons } from '../../rules/records/missionCoupons.ts';
import {
  aircraft,
  company,
  crewMission,
  economy,
  employee,
  inventory,
  movement,
  roster,
} from '../../rules/records/server/companyShapes.ts';
import {
  absentOr,
  anyObject,
  dateTime,
  either,
  fits,
  list,
  listOf,
  nonEmptyText,
  notUndefined,
  nullOr,
  number,
  numberWithin,
  oneOf,
  type Shape,
  shapeWithFields,
  trueOrFalse,
  unfitValueMarker,
} from '../../rules/valueShapes.ts';
import { validateRewardMails } from '../save/mailbox/storedServerMails.ts';
import { validatePaidNameChange } from './checkPaidNameChangeReply.ts';

const textOrNull = nullOr(nonEmptyText);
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

const loan = shapeWithFields({ economy, loan: shapeWithFields({ amount: number }) });

/** The reply to calls that add or use training manuals. `economy` is null when no money was spent. */
const manual = shapeWithFields({ employees: roster, training_manual: number, economy: nullOr(economy) });

const discovery = { discovery_xp: number, discovery_airport_icao: textOrNull };
const timedByClick = shapeWithFields({ time_policy: oneOf('COMPLETE_CLICK_V1') });
const times = shapeWithFields({ flight_time_sec: number, credited_sec: number });
const isFlownTime = (settlement: unknown): boolean =>
  fits(times, settlement) &&
  Number.isInteger(settlement.flight_time_sec) &&
  settlement.flight_time_sec >= 0 &&
  settlement.credited_sec === settlement.flight_time_sec;
const careerTotals = shapeWithFields({
  total_flights: number,
  total_distance_nm: number,
  total_flight_sec: number,
  total_earnings: number,
});

const settledFlight: Shape<unknown> = (data) => {
  if (!fits(anyObject, data)) return unfitValueMarker;
  const { settlement, career } = data;
  const isTimed = !fits(timedByClick, settlement) || (isFlownTime(settlement) && fits(careerTotals, career));
  return isTimed ? flight(data) : unfitValueMarker;
};
const flight = shapeWithFields({
  economy,
  settlement: shapeWithFields(discovery),
  aircraft: listOf(aircraft),
  visited_airports: listOf(nonEmptyText),
  crew_growth: list,
  movement: nullOr(movement),
  lease_returned: trueOrFalse,
});

/** What each reply must contain, by the name of the call in `changes.ts`. */
export const replyShapes = {
  accountRename: both(accepts(validatePaidNameChange), shapeWithFields({ economy })),
  resetGame: shapeWithFields({ reset_at: nonEmptyText, reset_count: number }),
  newGame: shapeWithFields({ economy, aircraft_instance_id: nonEmptyText, employee_instance_id: nonEmptyText }),

  missionSignOffers: shapeWithFields({ dep: anyObject, generated_at: nonEmptyText, offers: list, rejected: list }),
  missionLeaseBind: shapeWithFields({
    bound: trueOrFalse,
    lease_due_at: textOrNull,
    inventory: absentOr(inventory),
    terminal: oneOf(undefined, 'CANCELLED', 'COLLECTED'),
    acceptance: absentOr(
      shapeWithFields({
        offer_id: nonEmptyText,
        aircraft_instance_id: nonEmptyText,
        request_id: nonEmptyText,
        accepted_at: dateTime,
        ...buildSpentCoupons(() => textOrNull),
      }),
    ),
  }),
  missionLeaseAbandon: shapeWithFields({ returned: trueOrFalse }),
  missionCrash: shapeWithFields({
    economy,
    offer_id: nonEmptyText,
    failure_reason: oneOf('CRASH'),
    reputation_delta: numberWithin(-7, 0),
    returned: trueOrFalse,
    competitive: absentOr(shapeWithFields({ contract_id: nonEmptyText, contract: nullOr(anyObject) })),
  }),
  missionConsumeItems: shapeWithFields({ offer_id: nonEmptyText, inventory, ...buildSpentCoupons(() => textOrNull) }),
  missionPrepareComplete: shapeWithFields({
    offer_id: nonEmptyText,
    status: oneOf('READY', 'COLLECTED'),
    settlement: nullOr(anyObject),
  }),
  missionComplete: settledFlight,
  missionMaintenanceComplete: settledFlight,

  loanBorrow: loan,
  loanRepay: loan,
  settleWeek: either(
    shapeWithFields({ economy, settled: oneOf(true), settlement: anyObject }),
    shapeWithFields({ economy, settled: oneOf(false), reason: oneOf('not_due', 'already_settled') }),
  ),

  importEconomy: shapeWithFields({ economy, import: anyObject }),
  importAircraft: shapeWithFields({ imported: list, aircraft: listOf(aircraft) }),
  importEmployees: shapeWithFields({ imported: list, employees: roster }),
  importState: shapeWithFields({ company, inventory, import: anyObject }),

  purchaseAircraft: shapeWithFields({ aircraft, economy, purchase: anyObject, mechanics: list }),
  sellAircraft: shapeWithFields({ economy, sale: shapeWithFields({ instance_id: nonEmptyText }), employees: roster }),
  leaseAircraft: shapeWithFields({ aircraft, economy, lease: anyObject }),
  returnLeasedAircraft: shapeWithFields({ instance_id: nonEmptyText }),
  renewLeasedAircraft: shapeWithFields({
    aircraft,
    economy,
    lease: shapeWithFields({ txn_id: nonEmptyText, lease_due_at: nonEmptyText, weekly_fee: number }),
  }),
  marketUsedPurchase: shapeWithFields({ aircraft, economy, breakdown: anyObject, mechanics: list }),
  shopBuy: shapeWithFields({ economy, purchase: anyObject, shop: anyObject, inventory }),
  inventorySell: shapeWithFields({ economy, sale: anyObject, inventory }),
  inventorySellAll: shapeWithFields({ economy, sale: shapeWithFields({ items: list, total: number }), inventory }),

  aiMissionStart: shapeWithFields({ session: crewMission }),
  aiMissionCancel: shapeWithFields({ session: crewMission }),
  aiMissionCollect: shapeWithFields({
    economy,
    session_id: nonEmptyText,
    settlement: anyObject,
    employees: roster,
    aircraft: nullOr(aircraft),
    movement: nullOr(movement),
    lease_returned: trueOrFalse,
    inventory,
    drops: list,
    ai_missions_done: number,
  }),
  aiMissionReturnHub: shapeWithFields({
    aircraft,
    transit: shapeWithFields({ instance_id: nonEmptyText, to_icao: nonEmptyText, arrives_at: nonEmptyText }),
  }),

  gachaRoll: shapeWithFields({ economy, rolls: list, employees: roster, pity: anyObject }),
  enhanceEmployee: shapeWithFields({ economy, employee, enhance: anyObject }),
  employeeFire: shapeWithFields({ instance_id: nonEmptyText, cancelled_ai_session_ids: listOf(nonEmptyText), employees: roster }),
  employeeAssign: shapeWithFields({
    employees: roster,
    economy: notUndefined,
    relocation: notUndefined,
    movement: nullOr(movement),
  }),
  employeeAssignBatch: shapeWithFields({ employees: roster, economy: notUndefined, movement: nullOr(movement) }),
  convertCard: manual,
  convertAllCards: manual,
  promoteManual: manual,
  rerollSkill: manual,
  hireContract: shapeWithFields({ economy, contract: anyObject, employees: roster }),
  employeeBonus: shapeWithFields({ economy, bonus: shapeWithFields({ loyalty: number }) }),

  hubDesignate: shapeWithFields({ economy, company, transfer: anyObject }),
  officeUpgrade: shapeWithFields({ economy, company, upgrade: anyObject }),

  relocateAircraft: shapeWithFields({
    aircraft,
    economy,
    relocation: shapeWithFields({ instance_id: nonEmptyText, to_icao: nonEmptyText, arrives_at: nonEmptyText }),
  }),
  transitArrive: shapeWithFields({
    aircraft,
    arrival: shapeWithFields({ instance_id: nonEmptyText, to_icao: nonEmptyText }),
    employees: roster,
    movement: nullOr(movement),
  }),
  travel: shapeWithFields({
    economy,
    travel: shapeWithFields({ to_icao: nonEmptyText }),
    movement,
    current_airport_icao: textOrNull,
  }),
  craftAircraft: shapeWithFields({ economy, craft: shapeWithFields({ instance_id: nonEmptyText }) }),
  craftGrade: shapeWithFields({ aircraft, instance_id: nonEmptyText, craft_grade: textOrNull }),
  checkRidePay: shapeWithFields({ economy, check_ride: shapeWithFields({ rating_index: number }) }),
  checkRideGrant: shapeWithFields({
    economy,
    rating: anyObject,
    pilot_rating_index: number,
    special_granted: number,
    movement: nullOr(movement),
  }),

  maintenanceStart: shapeWithFields({ aircraft, economy, session: crewMission }),
  maintenanceComplete: shapeWithFields({
    aircraft,
    session: crewMission,
    employees: roster,
    mechanics: list,
    life_extended_to: number,
    inventory,
  }),
  maintenanceCancel: shapeWithFields({ aircraft, economy, session: crewMission, refund: number }),

  airportReport: shapeWithFields({ created: trueOrFalse, already_reported: trueOrFalse }),
  feedbackSubmit: shapeWithFields({ accepted: oneOf(true) }),
  rewardMailClaim: shapeWithFields({
    economy,
    mail: both(
      shapeWithFields({ claimed_at: nonEmptyText }),
      accepts((mail) => validateRewardMails([mail])),
    ),
  }),
} satisfies Readonly<Record<string, Shape<unknown>>>;
