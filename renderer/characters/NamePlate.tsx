import { useState } from 'react';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { GRADE_COLOR } from '../looks/employeeGradeColours.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import './namePlate.css';
import { describeSkillOnNamePlate } from '../looks/skillTexts.ts';
import { SkillList } from './SkillList.tsx';

/** Shows an employee's grade, name and level, and after a click also the employee's skills. */
export const NamePlate = ({ employee }: { readonly employee: HiredEmployee }) => {
  const [isOpen, setIsOpen] = useState(false);
  const color = GRADE_COLOR[employee.grade];
  return (
    <section className="name-plate" data-panel="person" style={{ borderColor: color }}>
      {isOpen && employee.skills.length > 0 && <SkillList employee={employee} describe={describeSkillOnNamePlate} />}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color }}>{employee.grade}</b>
        <span>{getEmpName(employee)}</span>
        <small>Lv.{employee.current_level}</small>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};
