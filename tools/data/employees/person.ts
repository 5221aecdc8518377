import type { EmployeeGrade, EmployeeRating } from '../../../rules/records/staff.ts';

export type Person = {
  readonly id: string;
  /** Latin, Korean, Japanese. */
  readonly name: readonly [string, string, string];
  readonly grade: EmployeeGrade;
  readonly gender: 'F' | 'M';
  /** Nationality, in English. */
  readonly from: string;
  /** What the person may do on the first day; HR staff have none. */
  readonly rating?: EmployeeRating;
  /** File in the picture folder of the role. */
  readonly picture?: string;
  readonly skills: readonly string[];
  /** In Korean: every language shows this text. */
  readonly intro: string;
};
