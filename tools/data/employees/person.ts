import type { EmployeeGrade, EmployeeLicenceRating } from '../../../rules/records/staff.ts';

export type Person = {
  readonly id: string;
  /** The name in Latin, Korean and Japanese letters. */
  readonly name: readonly [string, string, string];
  readonly grade: EmployeeGrade;
  readonly gender: 'F' | 'M';
  /** Nationality, in English. */
  readonly from: string;
  /** What the person is qualified for on the first day, such as "Jet". HR staff have no rating. */
  readonly rating?: EmployeeLicenceRating;
  /** The name of a file in the picture folder of the role. */
  readonly picture?: string;
  /** Skills that the person didn't have in an earlier version come last, as `adaptSkillsToCatalogue` expects. */
  readonly skills: readonly string[];
  /** The person's introduction in Korean. `useEmployeeSelfIntroduction` finds it in the other languages. */
  readonly intro: string;
};
