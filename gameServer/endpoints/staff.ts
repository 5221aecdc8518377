/** Answers the calls about the staff: recruitment, assignments and training. */
import type { StaffCalls } from '../../rules/records/server/staffCalls.ts';
import { cockpitSeats, employeeRoles } from '../../rules/records/staff.ts';
import { calcSalary } from '../../rules/staff/salaries.ts';
import {
  absentIfNull,
  fits,
  listOf,
  nonEmptyText,
  nullIfAbsent,
  number,
  oneOf,
  type Shape,
  shapeWithOnlyFields,
  unfitValueMarker,
  wholeNumber,
} from '../../rules/valueShapes.ts';
import { defineMutation, defineQuery, defineQueryNeedingNoGame, type EndpointGroup } from '../endpointDefinition.ts';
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

const person = { instance_id: nonEmptyText };
const shownPrice = { expected_money_cost: absentIfNull(wholeNumber), expected_tier: absentIfNull(wholeNumber) };
const pilotSlot = nullIfAbsent(oneOf(...cockpitSeats));

const aboveZero: Shape<number> = (value) => (fits(number, value) && value > 0 ? value : unfitValueMarker);

export const staff: EndpointGroup<StaffCalls> = {
  'GET /v1/employees': defineQueryNeedingNoGame({}, ({ game }) => ({ employees: game?.employees ?? [] })),
  'GET /v1/employees/pending-contracts': defineQueryNeedingNoGame({}, ({ game }) => ({
    pending: pendingContracts(game).map(({ instance_id }) => ({ employee: { instance_id } })),
  })),

  'POST /v1/gacha/roll': defineMutation({ role: oneOf(...employeeRoles), count: oneOf(1, 5) }, drawStaff),
  'POST /v1/employees/hire-contract': defineMutation(person, hire),
  'POST /v1/employees/fire': defineMutation(person, dismissEmployeeFromCompany),

  'POST /v1/employees/assign': defineMutation(
    {
      instance_id: nonEmptyText,
      aircraft_instance_id: nullIfAbsent(nonEmptyText),
      pilot_slot: pilotSlot,
      icao: nullIfAbsent(nonEmptyText),
    },
    assignEmployee,
  ),
  'POST /v1/employees/assign-batch': defineMutation(
    {
      entries: listOf(
        shapeWithOnlyFields({
          aircraft_instance_id: nonEmptyText,
          captain_instance_id: nullIfAbsent(nonEmptyText),
          copilot_instance_id: nullIfAbsent(nonEmptyText),
        }),
      ),
    },
    assignCrews,
  ),

  'GET /v1/employees/enhancement-quote': defineQuery(person, (context, { instance_id }) =>
    quoteTraining(context, findEmployee(context, instance_id)),
  ),
  'POST /v1/employees/enhance': defineMutation(
    { instance_id: nonEmptyText, action: oneOf('PROMOTE_WITH_CARD'), ...shownPrice },
    promoteWithDuplicateCards,
  ),
  'POST /v1/employees/promote-manual': defineMutation({ instance_id: nonEmptyText, ...shownPrice }, promoteWithManuals),
  'POST /v1/employees/reroll-skill': defineMutation(
    {
      instance_id: nonEmptyText,
      swap_slot_skill_id: nullIfAbsent(nonEmptyText),
      payment_mode: oneOf('CASH'),
      expected_reroll_count: wholeNumber,
      ...shownPrice,
    },
    swapSkill,
  ),
  'POST /v1/employees/convert-card': defineMutation(person, (context, { instance_id }) =>
    convertDuplicateCardsToManuals(context, instance_id, { all: false }),
  ),
  'POST /v1/employees/convert-all-cards': defineMutation(person, (context, { instance_id }) =>
    convertDuplicateCardsToManuals(context, instance_id, { all: true }),
  ),

  'POST /v1/operations/employee-bonus': defineMutation(
    { employee_instance_id: nonEmptyText, multiplier: aboveZero },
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
