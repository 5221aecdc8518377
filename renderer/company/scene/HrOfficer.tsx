import { useState } from 'react';
import { selectHubOperatingHr } from '../../../rules/staff/hrSeats.ts';
import { calcEmployeeSkillValueTiered } from '../../../rules/staff/skillValue.ts';
import type { StaffRecord } from '../../employees/employeeRecord.ts';
import { GRADE_COLOR } from '../../hangar/gradeColors.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { IdleCharacterPortrait } from '../../texts/characters/IdleCharacterPortrait.tsx';
import { useCharacterBubbleLayout } from '../../texts/characters/useCharacterBubbleLayout.ts';
import { getEmpName, getSkillName } from '../../texts/recordTexts.ts';
import { t } from '../../texts/texts.ts';
import { useHubStaff } from '../assignments/hubStaff.ts';
import { useCompany } from '../company.ts';
import './hrOfficer.css';
import { useHrSpeech } from './useHrSpeech.ts';

/** "12%" or "12.5%". */
const percent = (value: number): string => `${Number((value * 100).toFixed(1))}%`;

const Skills = ({ officer }: { readonly officer: StaffRecord }) => {
  const { grade, current_level, enhancement_tier } = officer;
  return (
    <ul>
      {officer.skills.map((skill) => {
        const skillGrade = skill.enhancement_grade ?? grade;
        const value = calcEmployeeSkillValueTiered('HR', skill, grade, current_level, enhancement_tier);
        return (
          <li key={skill.slot}>
            <b style={{ background: GRADE_COLOR[skillGrade] }}>{skill.slot === 0 ? t('stf_passive') : skillGrade}</b>
            {getSkillName(skill)}
            <em>{percent(value)}</em>
          </li>
        );
      })}
    </ul>
  );
};

const Plate = ({ officer }: { readonly officer: StaffRecord }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section className="hr-plate" style={{ borderColor: GRADE_COLOR[officer.grade] }}>
      {isOpen && officer.skills.length > 0 && <Skills officer={officer} />}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color: GRADE_COLOR[officer.grade] }}>{officer.grade}</b>
        <span>{getEmpName(officer)}</span>
        <small>Lv.{officer.current_level}</small>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};

const Figure = ({ officer, root }: { readonly officer: StaffRecord; readonly root: HTMLElement | null }) => {
  const { said, answerClick, dismissBubble } = useHrSpeech();
  const isCovered = useCompany(({ dialog, upgraded }) => dialog !== null || upgraded !== null);
  const picture = officer.image_file ? `/images/CHARACTERS/hr/${officer.image_file}` : '/images/HR01.png';
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'company');
  const bubble = `company-bubble speech-bubble ${said?.isFading ? 'fading' : ''}`;
  return (
    <>
      <button type="button" className="hr-officer" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={getEmpName(officer) ?? ''} active={!isCovered} />
      </button>
      {said && !said.isNews && (
        <p key={said.text} className={bubble}>
          {said.text}
        </p>
      )}
      {said?.isNews && (
        <button key={said.text} type="button" className={bubble} onClick={dismissBubble}>
          {said.text}
          <i aria-hidden>×</i>
        </button>
      )}
    </>
  );
};

/** Who runs the company's office. Somebody who is hired meanwhile begins to speak at the next visit. */
export const HrOfficer = ({ root }: { readonly root: HTMLElement | null }) => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const { employees, clerks, hrSeats } = useHubStaff();
  const officer = clerks.length > 0 ? hrSeats[0] : selectHubOperatingHr(employees, hub);
  if (!officer) return null;
  return (
    <>
      <Figure officer={officer} root={root} />
      <Plate key={officer.hired_id} officer={officer} />
    </>
  );
};
