import { SkillList } from '../../characters/SkillList.tsx';
import { tierStars } from '../../looks/employeeGradeColours.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { fill, t } from '../../texts/texts.ts';

export const EmployeeSkills = ({ employee }: { readonly employee: StaffRecord }) => (
  <section>
    <h3>
      {fill(t('stf_section_skills'), { n: employee.skills.length })} <b>{tierStars(employee.enhancement_tier)}</b>
    </h3>
    <SkillList employee={employee} />
  </section>
);
