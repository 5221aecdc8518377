/** Reads the results of a draw from the server's answer, and puts them in the order in which the player sees them. */
import type { RecruitmentDrawResult } from '../../rules/records/server/staffCalls.ts';
import type { EmployeeGrade, EmployeeRole, MasterEmployee } from '../../rules/records/staff.ts';
import { GRADE_ORDER } from '../../rules/staff/promotion.ts';
import { isHighGrade } from './gradeAndRoleLooks.ts';

export interface DrawnEmployee {
  readonly type: 'employee';
  readonly employee: MasterEmployee;
  /** Whether the company has already hired this employee. If so, it gets a duplicate card instead. */
  readonly isDuplicate: boolean;
  readonly instanceId: string | null;
}

export interface CashPrize {
  readonly type: 'cash';
  readonly cashAmount: number;
  readonly rolledGrade: EmployeeGrade;
}

export type GachaResult = DrawnEmployee | CashPrize;

/** The number of results in a large draw, which is also its price in miles. */
export const MULTI_DRAW_COUNT = 5;

/** Returns a placeholder for a drawn employee who is missing in this version's catalogue. They are hired all the same. */
const stranger = (id: string, role: EmployeeRole, grade: EmployeeGrade): MasterEmployee => ({
  id,
  role,
  grade,
  name: '?',
  name_kr: '?',
  nationality: '',
  intro: '',
  gender: null,
  rating: null,
  init_rating: null,
  image_file: null,
  skill_1: null,
  skill_2: null,
  skill_3: null,
  skill_4: null,
  skills: [],
});

export const toLocalResult = (roll: RecruitmentDrawResult, role: EmployeeRole, pool: readonly MasterEmployee[]): GachaResult => {
  const { employee_type_id: typeId, rolled_grade: rolledGrade, result_type, instance_id: instanceId } = roll;
  if (result_type === 'CASH' || !typeId) return { type: 'cash', cashAmount: roll.cash_amount ?? 0, rolledGrade };
  const employee = pool.find(({ id }) => id === typeId) ?? stranger(typeId, role, rolledGrade);
  return { type: 'employee', employee, isDuplicate: result_type === 'DUPLICATE', instanceId };
};

export const getPresentationGrade = (result: GachaResult): EmployeeGrade => {
  const grade = result.type === 'employee' ? result.employee.grade : result.rolledGrade;
  return GRADE_ORDER.includes(grade) ? grade : 'C';
};

const rank = (result: GachaResult): number => GRADE_ORDER.indexOf(getPresentationGrade(result));

/** Sorts the results from the lowest grade to the highest. Results of the same grade stay in the order of the draw. */
export const buildPresentationOrder = (results: readonly GachaResult[]): readonly GachaResult[] =>
  [...results].sort((a, b) => rank(a) - rank(b));

export const getHighestPresentationGrade = (results: readonly GachaResult[]): EmployeeGrade =>
  GRADE_ORDER[Math.max(0, ...results.map(rank))] ?? 'C';

/** Returns the position of the next result with a high grade after `index`, or -1 if there is none. */
export const findNextHighGradeIndex = (order: readonly GachaResult[], index: number): number =>
  order.findIndex((result, at) => at > index && isHighGrade(getPresentationGrade(result)));

export const findTopResult = (results: readonly GachaResult[]): GachaResult | undefined => {
  const grade = getHighestPresentationGrade(results);
  return results.find((result) => getPresentationGrade(result) === grade);
};

/** The position makes each key unique, because one draw can bring the same employee twice. */
export const resultKey = (result: GachaResult, position: number): string =>
  `${position}-${result.type === 'employee' ? result.employee.id : 'cash'}`;
