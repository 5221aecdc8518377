import { useState } from 'react';
import type { EmployeeGrade, EmployeeSkill, HiredEmployee } from '../../../rules/records/staff.ts';
import { calcEmployeeSkillValueTiered } from '../../../rules/staff/skillValue.ts';
import { getEmpName, getSkillName } from '../../texts/recordTexts.ts';
import { t } from '../../texts/texts.ts';

const GRADE_COLOR: Readonly<Record<EmployeeGrade, string>> = { C: '#27ae60', R: '#4a90d9', SR: '#9b59b6', SSR: '#f0a500' };

export type CaptainRecord = HiredEmployee;

const percentOf = (captain: CaptainRecord, skill: EmployeeSkill): string => {
  const { grade, current_level, enhancement_tier } = captain;
  // Old lists hold only the finished value.
  const percent =
    typeof skill.val_cap === 'number'
      ? 100 * calcEmployeeSkillValueTiered('PILOT', skill, grade, current_level, enhancement_tier)
      : skill.value;
  // Binary fractions make 7.000000000000001 of 0.07.
  const exact = Math.round(percent * 100) / 100;
  return `${Number.isInteger(exact) ? exact : exact.toFixed(1)}%`;
};

/** His name, and on demand what he is good at. */
export const CaptainPlate = ({ captain }: { readonly captain: CaptainRecord }) => {
  const [isOpen, setIsOpen] = useState(false);
  const color = GRADE_COLOR[captain.grade];
  return (
    <section className="captain-plate" data-panel="captain">
      {isOpen && (
        <ul>
          {captain.skills.map((skill) => {
            const grade = skill.enhancement_grade ?? captain.grade;
            return (
              <li key={skill.slot}>
                <b style={{ background: GRADE_COLOR[grade] }}>{skill.slot === 0 ? t('skill_passive') : grade}</b>
                <span>{getSkillName(skill)}</span>
                <strong style={{ color }}>{percentOf(captain, skill)}</strong>
              </li>
            );
          })}
        </ul>
      )}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color }}>{captain.grade}</b>
        <span>{getEmpName(captain)}</span>
        <small>Lv.{captain.current_level}</small>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};
