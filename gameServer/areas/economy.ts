/** Answers the calls about loans, weekly costs, the hub, the office and the player's own journeys. */
import { calcLocalLoanTerms } from '../../rules/company/loans.ts';
import { calcAircraftAssetValue } from '../../rules/company/valuation.ts';
import type { EconomyCalls } from '../../rules/records/server/economyCalls.ts';
import { count, fields, list, noParameters, nullable, number, optional, text } from '../checks.ts';
import { listHubUsers, listPopularHubs } from '../company/community.ts';
import { moveHub } from '../company/hubTransfer.ts';
import { upgradeOffice } from '../company/officeUpgrade.ts';
import { travel } from '../company/travel.ts';
import { settleWeek } from '../company/weeklySettlement.ts';
import { type EndpointGroup, listQuery, mutation, query, type RequestTurn } from '../endpoint.ts';
import { companyRecord } from '../game.ts';
import { conflict } from '../refusals.ts';

/** Returns the value of the fleet in dollars, which limits the company's loans. */
const fleetValue = ({ game, reference }: RequestTurn): number =>
  calcAircraftAssetValue(
    reference.aircraft.getById,
    game.aircraft.map((aircraft) => ({
      ...aircraft,
      aircraft_id: aircraft.aircraft_type_id,
      lease_due_at: aircraft.lease?.lease_due_at ?? null,
    })),
  );

export const economy: EndpointGroup<EconomyCalls> = {
  'POST /v1/economy/loan/borrow': mutation(fields({ amount: count }), (turn, { amount }) => {
    const { economy } = turn.game;
    const { maxAdditional } = calcLocalLoanTerms(economy.balance, fleetValue(turn), economy.loan_amount, economy.reputation);
    if (amount > maxAdditional) throw conflict('LOAN_LIMIT', { max_additional: maxAdditional });
    economy.loan_amount += amount;
    turn.book(amount, 'LOAN');
    return { economy, loan: { amount } };
  }),

  'POST /v1/economy/loan/repay': mutation(fields({ amount: count }), (turn, wish) => {
    const { economy } = turn.game;
    const amount = Math.min(wish.amount, economy.loan_amount, economy.balance);
    if (amount <= 0) throw conflict('INSUFFICIENT_FUNDS');
    economy.loan_amount -= amount;
    turn.pay(amount, 'LOAN_REPAYMENT');
    return { economy, loan: { amount } };
  }),

  'POST /v1/economy/settle-week': mutation(
    fields({ loyalties: list(fields({ instance_id: text, loyalty: number })) }),
    (turn, { loyalties }) => {
      const { economy, employees } = turn.game;
      const settlement = settleWeek(turn);
      if (!settlement) return { economy, settled: false, reason: 'not_due' };
      // Stores the staff's loyalty from the request, because the client keeps track of it.
      for (const { instance_id, loyalty } of loyalties) {
        const employee = employees.find((one) => one.instance_id === instance_id);
        if (employee) employee.loyalty = loyalty;
      }
      return { economy, settled: true, settlement };
    },
  ),

  'GET /v1/company': query(noParameters, ({ game, now }) => ({ company: companyRecord(game, now), inventory: game.inventory })),
  'POST /v1/hubs/designate': mutation(fields({ icao: text }), (turn, { icao }) => {
    const moved = moveHub(turn, icao);
    return { economy: turn.game.economy, company: companyRecord(turn.game, turn.now), ...moved };
  }),

  'POST /v1/office/upgrade': mutation(noParameters, (turn) => {
    const upgrade = upgradeOffice(turn);
    return { economy: turn.game.economy, company: companyRecord(turn.game, turn.now), upgrade };
  }),

  'GET /v1/community/hubs/users': listQuery(
    fields({ icao: text, limit: optional(text), after_user_id: optional(text) }),
    { users: [], total_count: 0, next_after_user_id: null },
    (turn, { icao, limit = 20, after_user_id = 0 }) =>
      listHubUsers(turn, { icao, limit: Number(limit), afterUserId: Number(after_user_id) }),
  ),
  'GET /v1/community/hubs/popular': listQuery(fields({ limit: optional(text) }), { hubs: [] }, (turn, { limit = 10 }) => ({
    hubs: listPopularHubs(turn, Number(limit)),
  })),

  'POST /v1/operations/travel': mutation(
    fields({ from_icao: nullable(text), to_icao: text, aircraft_instance_id: nullable(text) }),
    travel,
  ),
};
