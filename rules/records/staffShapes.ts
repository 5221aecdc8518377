/** Reads the grades and skills of employees from stored JSON. Fields that can't be used are left out, or get a default. */
import { absentIfUnfit, nullOr, number, oneOf, type Shape, shapeWithFields, text, withDefault } from '../valueShapes.ts';
import { type EmployeeGrade, type EmployeeSkill, employeeGrades } from './staff.ts';

export const employeeGradeShape: Shape<EmployeeGrade> = oneOf(...employeeGrades);

const value = absentIfUnfit(nullOr(number));

export const employeeSkillShape: Shape<EmployeeSkill> = shapeWithFields<EmployeeSkill>({
  slot: withDefault(number, 0),
  name: withDefault(text, ''),
  name_ingame: absentIfUnfit(text),
  name_jp: absentIfUnfit(text),
  description: withDefault(text, ''),
  value: withDefault(number, 0),
  skill_id: absentIfUnfit(text),
  val_c: value,
  val_r: value,
  val_sr: value,
  val_ssr: value,
  val_cap: value,
  enhancement_grade: absentIfUnfit(employeeGradeShape),
});
