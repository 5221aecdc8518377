/** Answers the calls about the staff: recruitment, assignments and training. */
import type { StaffCalls } from '../../rules/records/server/staffCalls.ts';
import { employeeRoles, pilotSlots } from '../../rules/records/staff.ts';
import { calcSalary } from '../../rules/staff/pay.ts';
import { type Check, fields, list, noParameters, nullable, number, oneOf, optional, text, wholeNumber } from '../checks.ts';
import { accountQuery, type EndpointGroup, mutation, query } from '../endpoint.ts';
import { invalidRequest } from '../refusals.ts';
import { assign, assignCrews, dismiss } from '../staff/assignments.ts';
import { drawStaff, hire, pendingContracts } from '../staff/recruitment.ts';
import { findEmployee } from '../staff/roster.ts';
import { convertCardsToManuals, promoteWithCards, promoteWithManuals, quoteTraining, swapSkill } from '../staff/training.ts';

const person = fields({ instance_id: text });
const shownPrice = { expected_money_cost: optional(wholeNumber), expected_tier: optional(wholeNumber) };
const pilotSlot = nullable(oneOf(...pilotSlots));

const aboveZero: Check<number> = (value, name) => {
  const checked = number(value, name);
  if (checked <= 0) throw invalidRequest(name ?? 'number');
  return checked;
};

export const staff: EndpointGroup<StaffCalls> = {
  'GET /v1/employees': accountQuery(noParameters, ({ game }) => ({ employees: game?.employees ?? [] })),
  'GET /v1/employees/pending-contracts': accountQuery(noParameters, ({ game }) => ({
    pending: pendingContracts(game).map(({ instance_id }) => ({ employee: { instance_id } })),
  })),

  'POST /v1/gacha/roll': mutation(fields({ role: oneOf(...employeeRoles), count: oneOf(1, 5) }), drawStaff),
  'POST /v1/employees/hire-contract': mutation(person, hire),
  'POST /v1/employees/fire': mutation(person, dismiss),

  'POST /v1/employees/assign': mutation(
    fields({ instance_id: text, aircraft_instance_id: nullable(text), pilot_slot: pilotSlot, icao: nullable(text) }),
    assign,
  ),
  'POST /v1/employees/assign-batch': mutation(
    fields({
      entries: list(
        fields({ aircraft_instance_id: text, captain_instance_id: nullable(text), copilot_instance_id: nullable(text) }),
      ),
    }),
    assignCrews,
  ),

  'GET /v1/employees/enhancement-quote': query(person, (turn, { instance_id }) =>
    quoteTraining(turn, findEmployee(turn, instance_id)),
  ),
  'POST /v1/employees/enhance': mutation(
    fields({ instance_id: text, action: oneOf('PROMOTE_WITH_CARD'), ...shownPrice }),
    promoteWithCards,
  ),
  'POST /v1/employees/promote-manual': mutation(fields({ instance_id: text, ...shownPrice }), promoteWithManuals),
  'POST /v1/employees/reroll-skill': mutation(
    fields({
      instance_id: text,
      swap_slot_skill_id: nullable(text),
      payment_mode: oneOf('CASH'),
      expected_reroll_count: wholeNumber,
      ...shownPrice,
    }),
    swapSkill,
  ),
  'POST /v1/employees/convert-card': mutation(person, (turn, { instance_id }) =>
    convertCardsToManuals(turn, instance_id, { all: false }),
  ),
  'POST /v1/employees/convert-all-cards': mutation(person, (turn, { instance_id }) =>
    convertCardsToManuals(turn, instance_id, { all: true }),
  ),

  'POST /v1/operations/employee-bonus': mutation(
    fields({ employee_instance_id: text, multiplier: aboveZero }),
    (turn, { employee_instance_id, multiplier }) => {
      const employee = findEmployee(turn, employee_instance_id);
      const amount = Math.round(calcSalary(employee.current_rating, employee.grade) * multiplier);
      turn.pay(amount, 'BONUS');
      employee.loyalty = Math.min(100, employee.loyalty + 5 * multiplier);
      return {
        economy: turn.game.economy,
        bonus: { instance_id: employee.instance_id, amount, loyalty: employee.loyalty },
      };
    },
  ),
};
