import type { HiredEmployee } from '../../rules/records/staff.ts';
import { GRADE_COLOR } from '../looks/employeeGradeColours.ts';
import { getSkillName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';
import './skillList.css';
import { type DescribeSkill, describeSkillValue } from '../looks/skillTexts.ts';

interface Props {
  readonly employee: HiredEmployee;
  readonly describe?: DescribeSkill;
}

/**
 * Shows an employee's skills and how good they are. If a skill was exchanged for another, the new skill has a grade of its own.
 * All other skills have the employee's grade.
 */
export const SkillList = ({ employee, describe = describeSkillValue }: Props) => (
  <ul className="skill-list">
    {employee.skills.map((skill) => {
      const grade = skill.enhancement_grade ?? employee.grade;
      return (
        <li key={skill.slot}>
          {skill.slot === 0 ? <b>{t('stf_passive')}</b> : <b style={{ background: GRADE_COLOR[grade] }}>{grade}</b>}
          <span>{getSkillName(skill)}</span>
          <em style={{ color: GRADE_COLOR[employee.grade] }}>{describe(employee, skill)}</em>
        </li>
      );
    })}
  </ul>
);
