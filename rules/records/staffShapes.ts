/** Reads the grades and skills of employees from stored JSON. Fields that can't be used are left out, or get a default. */
import { fields, maybe, nullOr, number, oneOf, or, type Shape, text } from '../shapes.ts';
import { type EmployeeGrade, type EmployeeSkill, employeeGrades } from './staff.ts';

export const employeeGrade: Shape<EmployeeGrade> = oneOf(...employeeGrades);

const value = maybe(nullOr(number));

export const employeeSkill: Shape<EmployeeSkill> = fields<EmployeeSkill>({
  slot: or(number, 0),
  name: or(text, ''),
  name_ingame: maybe(text),
  name_jp: maybe(text),
  description: or(text, ''),
  value: or(number, 0),
  skill_id: maybe(text),
  val_c: value,
  val_r: value,
  val_sr: value,
  val_ssr: value,
  val_cap: value,
  enhancement_grade: maybe(employeeGrade),
});
