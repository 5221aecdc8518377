import { fill, t } from '../../texts/texts.ts';
import type { StaffRecord } from '../employeeRecord.ts';
import { tierStars } from '../gradeColors.ts';
import { SkillList } from '../SkillList.tsx';

export const Skills = ({ employee }: { readonly employee: StaffRecord }) => (
  <section>
    <h3>
      {fill(t('stf_section_skills'), { n: employee.skills.length })} <b>{tierStars(employee.enhancement_tier)}</b>
    </h3>
    <SkillList employee={employee} />
  </section>
);
