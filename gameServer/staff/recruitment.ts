/** Chooses new employees at random in exchange for miles, and hires them for a fee. */
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { RecruitmentDrawResult } from '../../rules/records/server/staffCalls.ts';
import type { EmployeeGrade, EmployeeRole } from '../../rules/records/staff.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { calcContractFee } from '../../rules/staff/contractFee.ts';
import { GRADE_ORDER } from '../../rules/staff/promotion.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Employee, PlayerGameState } from '../playerGameState.ts';
import { pickRandomByWeight, pickRandomOne } from '../randomPick.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { newEmployee } from './employeeRecords.ts';
import { staffOf } from './staffMembers.ts';

/** The chance of each grade in percent, as the dialog shows it. */
const shownOdds: Readonly<Record<EmployeeGrade, number>> = { C: 65.7, R: 30.8, SR: 3, SSR: 0.5 };

/** After this many draws without an employee of the best grade, SSR, the next draw brings one. */
const PATIENCE = 99;

/** The dollars that the player gets when the catalogue has nobody of the drawn grade. */
const CASH = 1000;

/**
 * The skills of the HR staff and the player's level raise the chances of the two highest grades. The chance of the lowest grade
 * falls by as much.
 */
const currentOdds = ({ game, reference }: EndpointContext): Readonly<Record<EmployeeGrade, number>> => {
  const perk = game.economy.level >= 37 ? 0.05 : 0;
  const raise = getAssignedHrSkillValue(staffOf(game, reference), 'H03') + perk;
  const { C, R, SR, SSR } = shownOdds;
  return { C: C - (SR + SSR) * raise, R, SR: SR * (1 + raise), SSR: SSR * (1 + raise) };
};

const drawGrade = (context: EndpointContext, role: EmployeeRole): EmployeeGrade => {
  const { pity } = context.game;
  const waited = pity[role] ?? 0;
  const odds = currentOdds(context);
  const grade = waited >= PATIENCE ? 'SSR' : (pickRandomByWeight(GRADE_ORDER, (one) => odds[one], context.rng) ?? 'C');
  pity[role] = grade === 'SSR' ? 0 : waited + 1;
  return grade;
};

const draw = (context: EndpointContext, role: EmployeeRole): RecruitmentDrawResult => {
  const { game, reference, rng, time } = context;
  const rolled_grade = drawGrade(context, role);
  // The dialog can show only employees who have a picture, so nobody else is chosen.
  const candidates = reference.employees.getAll(role).filter(({ grade, image_file }) => grade === rolled_grade && image_file);
  const person = pickRandomOne(candidates, rng);
  if (!person) {
    context.book(CASH, 'DRAW');
    return { result_type: 'CASH', employee_type_id: null, cash_amount: CASH, rolled_grade, instance_id: null };
  }
  const known = game.employees.find(({ employee_type_id }) => employee_type_id === person.id);
  if (known) known.dup_cards += 1;
  const employee = known ?? newEmployee(person, time);
  if (!known) game.employees.push(employee);
  return {
    result_type: known ? 'DUPLICATE' : 'NEW',
    employee_type_id: person.id,
    rolled_grade,
    instance_id: employee.instance_id,
  };
};

export const pendingContracts = (game: PlayerGameState | null): Employee[] =>
  game?.employees.filter(({ contract_status }) => contract_status === 'PENDING') ?? [];

type Roll = 'POST /v1/gacha/roll';

export const drawStaff = (context: EndpointContext, { role, count }: ServerRequest<Roll>): ServerReplyData<Roll> => {
  const { economy, employees, pity } = context.game;
  if (pendingContracts(context.game).length > 0) throw conflict('CONTRACT_PENDING');
  if (economy.special_currency < count) throw conflict('INSUFFICIENT_FUNDS');
  economy.special_currency -= count;
  const rolls = Array.from({ length: count }, () => draw(context, role));
  return { economy, rolls, employees, pity };
};

type Hire = 'POST /v1/employees/hire-contract';

export const hire = (context: EndpointContext, { instance_id }: ServerRequest<Hire>): ServerReplyData<Hire> => {
  const { economy, employees, company } = context.game;
  const employee = refuseIfMissing(employees.find((one) => one.instance_id === instance_id));
  const fee = employee.contract_status === 'PENDING' ? calcContractFee(employee) : 0;
  if (employee.contract_status === 'PENDING') {
    context.pay(fee, 'CONTRACT');
    employee.contract_status = 'CONTRACTED';
    employee.location_icao = company.hub?.icao ?? company.current_airport_icao;
  }
  return { economy, contract: { fee }, employees: [employee] };
};
