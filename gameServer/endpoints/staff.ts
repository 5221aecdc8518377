/** Answers the calls about the staff: recruitment, assignments and training. */
import type { StaffCalls } from '../../rules/records/server/staffCalls.ts';
import { cockpitSeats, employeeRoles } from '../../rules/records/staff.ts';
import { calcSalary } from '../../rules/staff/salaries.ts';
import { defineMutation, defineQuery, defineQueryNeedingNoGame, type EndpointGroup } from '../endpointDefinition.ts';
import { invalidRequest } from '../refusals.ts';
import {
  arrayOf,
  noParameters,
  nullable,
  number,
  objectWithFields,
  oneOf,
  optional,
  type RequestValueCheck,
  text,
  wholeNumber,
} from '../requestValueChecks.ts';
import { assignCrews, assignEmployee, dismissEmployeeFromCompany } from '../staff/assignments.ts';
import { findEmployee } from '../staff/employeeRecords.ts';
import { drawStaff, hire, pendingContracts } from '../staff/recruitment.ts';
import {
  convertDuplicateCardsToManuals,
  promoteWithDuplicateCards,
  promoteWithManuals,
  quoteTraining,
  swapSkill,
} from '../staff/training.ts';

const person = objectWithFields({ instance_id: text });
const shownPrice = { expected_money_cost: optional(wholeNumber), expected_tier: optional(wholeNumber) };
const pilotSlot = nullable(oneOf(...cockpitSeats));

const aboveZero: RequestValueCheck<number> = (value, name) => {
  const checked = number(value, name);
  if (checked <= 0) throw invalidRequest(name ?? 'number');
  return checked;
};

export const staff: EndpointGroup<StaffCalls> = {
  'GET /v1/employees': defineQueryNeedingNoGame(noParameters, ({ game }) => ({ employees: game?.employees ?? [] })),
  'GET /v1/employees/pending-contracts': defineQueryNeedingNoGame(noParameters, ({ game }) => ({
    pending: pendingContracts(game).map(({ instance_id }) => ({ employee: { instance_id } })),
  })),

  'POST /v1/gacha/roll': defineMutation(objectWithFields({ role: oneOf(...employeeRoles), count: oneOf(1, 5) }), drawStaff),
  'POST /v1/employees/hire-contract': defineMutation(person, hire),
  'POST /v1/employees/fire': defineMutation(person, dismissEmployeeFromCompany),

  'POST /v1/employees/assign': defineMutation(
    objectWithFields({ instance_id: text, aircraft_instance_id: nullable(text), pilot_slot: pilotSlot, icao: nullable(text) }),
    assignEmployee,
  ),
  'POST /v1/employees/assign-batch': defineMutation(
    objectWithFields({
      entries: arrayOf(
        objectWithFields({
          aircraft_instance_id: text,
          captain_instance_id: nullable(text),
          copilot_instance_id: nullable(text),
        }),
      ),
    }),
    assignCrews,
  ),

  'GET /v1/employees/enhancement-quote': defineQuery(person, (context, { instance_id }) =>
    quoteTraining(context, findEmployee(context, instance_id)),
  ),
  'POST /v1/employees/enhance': defineMutation(
    objectWithFields({ instance_id: text, action: oneOf('PROMOTE_WITH_CARD'), ...shownPrice }),
    promoteWithDuplicateCards,
  ),
  'POST /v1/employees/promote-manual': defineMutation(objectWithFields({ instance_id: text, ...shownPrice }), promoteWithManuals),
  'POST /v1/employees/reroll-skill': defineMutation(
    objectWithFields({
      instance_id: text,
      swap_slot_skill_id: nullable(text),
      payment_mode: oneOf('CASH'),
      expected_reroll_count: wholeNumber,
      ...shownPrice,
    }),
    swapSkill,
  ),
  'POST /v1/employees/convert-card': defineMutation(person, (context, { instance_id }) =>
    convertDuplicateCardsToManuals(context, instance_id, { all: false }),
  ),
  'POST /v1/employees/convert-all-cards': defineMutation(person, (context, { instance_id }) =>
    convertDuplicateCardsToManuals(context, instance_id, { all: true }),
  ),

  'POST /v1/operations/employee-bonus': defineMutation(
    objectWithFields({ employee_instance_id: text, multiplier: aboveZero }),
    (context, { employee_instance_id, multiplier }) => {
      const employee = findEmployee(context, employee_instance_id);
      const amount = Math.round(calcSalary(employee.current_rating, employee.grade) * multiplier);
      context.pay(amount, 'BONUS');
      employee.loyalty = Math.min(100, employee.loyalty + 5 * multiplier);
      return {
        economy: context.game.economy,
        bonus: { instance_id: employee.instance_id, amount, loyalty: employee.loyalty },
      };
    },
  ),
};
