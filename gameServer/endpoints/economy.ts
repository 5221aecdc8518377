/** Answers the calls about loans, weekly costs, the hub, the office and the player's own journeys. */
import { calcLocalLoanTerms } from '../../rules/company/loans.ts';
import { calcAircraftAssetValue } from '../../rules/company/valuation.ts';
import type { EconomyCalls } from '../../rules/records/server/economyCalls.ts';
import {
  absentIfNull,
  listOf,
  nonEmptyText,
  nullIfAbsent,
  number,
  positiveWholeNumber,
  shapeWithOnlyFields,
} from '../../rules/valueShapes.ts';
import { listCompaniesAtHub, listPopularHubs } from '../company/companiesAtHubs.ts';
import { moveHub } from '../company/moveHub.ts';
import { upgradeOffice } from '../company/officeUpgrade.ts';
import { movePlayerToAirport } from '../company/travel.ts';
import { settleWeek } from '../company/weeklySettlement.ts';
import {
  defineMutation,
  defineQuery,
  defineQueryEmptyWithoutGame,
  type EndpointContext,
  type EndpointGroup,
} from '../endpointDefinition.ts';
import { companyRecord } from '../playerGameState.ts';
import { conflict } from '../refusals.ts';

/** Returns the value of the fleet in dollars, which limits the company's loans. */
const fleetValue = ({ game, reference }: EndpointContext): number =>
  calcAircraftAssetValue(
    reference.aircraft.getById,
    game.aircraft.map((aircraft) => ({
      ...aircraft,
      aircraft_id: aircraft.aircraft_type_id,
      lease_due_at: aircraft.lease?.lease_due_at ?? null,
    })),
  );

export const economy: EndpointGroup<EconomyCalls> = {
  'POST /v1/economy/loan/borrow': defineMutation({ amount: positiveWholeNumber }, (context, { amount }) => {
    const { economy } = context.game;
    const { maxAdditional } = calcLocalLoanTerms(economy.balance, fleetValue(context), economy.loan_amount, economy.reputation);
    if (amount > maxAdditional) throw conflict('LOAN_LIMIT', { max_additional: maxAdditional });
    economy.loan_amount += amount;
    context.book(amount, 'LOAN');
    return { economy, loan: { amount } };
  }),

  'POST /v1/economy/loan/repay': defineMutation({ amount: positiveWholeNumber }, (context, wish) => {
    const { economy } = context.game;
    const amount = Math.min(wish.amount, economy.loan_amount, economy.balance);
    if (amount <= 0) throw conflict('INSUFFICIENT_FUNDS');
    economy.loan_amount -= amount;
    context.pay(amount, 'LOAN_REPAYMENT');
    return { economy, loan: { amount } };
  }),

  'POST /v1/economy/settle-week': defineMutation(
    { loyalties: listOf(shapeWithOnlyFields({ instance_id: nonEmptyText, loyalty: number })) },
    (context, { loyalties }) => {
      const { economy, employees } = context.game;
      const settlement = settleWeek(context);
      if (!settlement) return { economy, settled: false, reason: 'not_due' };
      // Stores the staff's loyalty from the request, because the client keeps track of it.
      for (const { instance_id, loyalty } of loyalties) {
        const employee = employees.find((one) => one.instance_id === instance_id);
        if (employee) employee.loyalty = loyalty;
      }
      return { economy, settled: true, settlement };
    },
  ),

  'GET /v1/company': defineQuery({}, ({ game, now }) => ({
    company: companyRecord(game, now),
    inventory: game.inventory,
  })),
  'POST /v1/hubs/designate': defineMutation({ icao: nonEmptyText }, (context, { icao }) => {
    const moved = moveHub(context, icao);
    return { economy: context.game.economy, company: companyRecord(context.game, context.now), ...moved };
  }),

  'POST /v1/office/upgrade': defineMutation({}, (context) => {
    const upgrade = upgradeOffice(context);
    return { economy: context.game.economy, company: companyRecord(context.game, context.now), upgrade };
  }),

  'GET /v1/community/hubs/users': defineQueryEmptyWithoutGame(
    { icao: nonEmptyText, limit: absentIfNull(nonEmptyText), after_user_id: absentIfNull(nonEmptyText) },
    { users: [], total_count: 0, next_after_user_id: null },
    (context, { icao, limit = 20, after_user_id = 0 }) =>
      listCompaniesAtHub(context, { icao, limit: Number(limit), afterUserId: Number(after_user_id) }),
  ),
  'GET /v1/community/hubs/popular': defineQueryEmptyWithoutGame(
    { limit: absentIfNull(nonEmptyText) },
    { hubs: [] },
    (context, { limit = 10 }) => ({
      hubs: listPopularHubs(context, Number(limit)),
    }),
  ),

  'POST /v1/operations/travel': defineMutation(
    { from_icao: nullIfAbsent(nonEmptyText), to_icao: nonEmptyText, aircraft_instance_id: nullIfAbsent(nonEmptyText) },
    movePlayerToAirport,
  ),
};
