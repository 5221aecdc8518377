import { expect, test } from 'vitest';
import type { EmployeeGrade } from '../../rules/records/staff.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import {
  buildPresentationOrder,
  type DrawnEmployee,
  findNextHighGradeIndex,
  findTopResult,
  type GachaResult,
  getHighestPresentationGrade,
  toLocalResult,
} from './gachaResultsAsShown.ts';

const person = (id: string, grade: string): DrawnEmployee =>
  castPartialObject({ type: 'employee', employee: castPartialObject({ id, grade: grade as EmployeeGrade }) });
const cash = (rolledGrade: EmployeeGrade): GachaResult => ({ type: 'cash', cashAmount: 1000, rolledGrade });
const name = (result: GachaResult | undefined) => (result?.type === 'employee' ? result.employee.id : result?.rolledGrade);

test('recruited employees are shown from the lowest grade to the highest', () => {
  const drawn = [person('sr', 'SR'), person('c1', 'C'), person('ssr', 'SSR'), person('odd', 'X'), cash('R')];
  const order = buildPresentationOrder(drawn);
  expect(order.map(name)).toEqual(['c1', 'odd', 'R', 'sr', 'ssr']);
  expect([0, 3, 4].map((index) => findNextHighGradeIndex(order, index))).toEqual([3, 4, -1]);
  expect(getHighestPresentationGrade(drawn)).toBe('SSR');
  expect(name(findTopResult(drawn))).toBe('ssr');
  expect(getHighestPresentationGrade([])).toBe('C');
});

test.each([
  ['CASH', null, { type: 'cash', cashAmount: 0 }],
  ['NEW', 'PLT001', { type: 'employee', isDuplicate: false, instanceId: 'uuid', employee: { name: 'Dawn' } }],
  ['DUPLICATE', 'PLT001', { type: 'employee', isDuplicate: true }],
  // PLT999 is missing in this version's catalogue. The player has paid for the draw, so the employee is hired all the same.
  ['NEW', 'PLT999', { type: 'employee', isDuplicate: false, instanceId: 'uuid', employee: { id: 'PLT999', grade: 'SR' } }],
] as const)(
  'the result of a recruitment is shown as an employee or as money (result: %s, employee type: %s)',
  (result_type, employee_type_id, expected) => {
    const roll = { result_type, employee_type_id, rolled_grade: 'SR', instance_id: 'uuid' } as const;
    expect(toLocalResult(roll, 'PILOT', [castPartialObject({ id: 'PLT001', name: 'Dawn' })])).toMatchObject(expected);
  },
);
