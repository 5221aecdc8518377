import type { HiredEmployee } from '../../rules/records/staff.ts';
import { GRADE_COLOR } from '../looks/gradeColors.ts';
import { getSkillName } from '../texts/recordTexts.ts';
import { t } from '../texts/texts.ts';
import './skillList.css';
import { type DescribeSkill, describeSkillValue } from '../looks/skillTexts.ts';

interface Props {
  readonly employee: HiredEmployee;
  readonly describe?: DescribeSkill;
}

/** What he can do, and how well. A skill that was swapped in has a grade of its own. */
export const SkillList = ({ employee, describe = describeSkillValue }: Props) => (
  <ul className="skill-list">
    {employee.skills.map((skill) => {
      const grade = skill.enhancement_grade ?? employee.grade;
      return (
        <li key={skill.slot}>
          <b style={{ background: GRADE_COLOR[grade] }}>{skill.slot === 0 ? t('stf_passive') : grade}</b>
          <span>{getSkillName(skill)}</span>
          <em>{describe(employee, skill)}</em>
        </li>
      );
    })}
  </ul>
);
