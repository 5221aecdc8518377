/** Money, hub and office, and the player's own journeys. */
import { calcLocalLoanTerms } from '../../rules/market/loans.ts';
import { calcAircraftAssetValue } from '../../rules/market/valuation.ts';
import type { EconomyCalls } from '../../rules/records/server/economyCalls.ts';
import { count, fields, nothing } from '../checks.ts';
import { type Area, mutation, notBuilt, query, type Turn } from '../endpoint.ts';
import { companyRecord } from '../game.ts';
import { conflict } from '../refusals.ts';

/** The fleet as the rules of the market value it. */
const fleetValue = ({ game, reference }: Turn): number =>
  calcAircraftAssetValue(
    reference.aircraft.getById,
    game.aircraft.map((aircraft) => ({
      ...aircraft,
      aircraft_id: aircraft.aircraft_type_id,
      lease_due_at: aircraft.lease?.lease_due_at ?? null,
    })),
  );

export const economy: Area<EconomyCalls> = {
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
    const amount = Math.max(0, Math.min(wish.amount, economy.loan_amount, economy.balance));
    economy.loan_amount -= amount;
    turn.pay(amount, 'LOAN_REPAYMENT');
    return { economy, loan: { amount } };
  }),

  'POST /v1/economy/settle-week': notBuilt,
  'GET /v1/company': query(nothing, ({ game, now }) => ({ company: companyRecord(game, now), inventory: game.inventory })),
  'POST /v1/hubs/designate': notBuilt,
  'POST /v1/office/upgrade': notBuilt,
  'GET /v1/community/hubs/users': notBuilt,
  'GET /v1/community/hubs/popular': notBuilt,
  'POST /v1/operations/travel': notBuilt,
};
