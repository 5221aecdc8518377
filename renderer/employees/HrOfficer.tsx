import { useState } from 'react';
import { selectHubOperatingHr } from '../../rules/staff/hrSeats.ts';
import '../company/scene/hrOfficer.css';
import { useHrSpeech } from '../company/scene/useHrSpeech.ts';
import { GRADE_COLOR } from '../hangar/gradeColors.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { IdleCharacterPortrait } from '../texts/characters/IdleCharacterPortrait.tsx';
import { useCharacterBubbleLayout } from '../texts/characters/useCharacterBubbleLayout.ts';
import { getEmpName } from '../texts/recordTexts.ts';
import { t } from '../texts/texts.ts';
import type { StaffRecord } from './employeeRecord.ts';
import { SkillList } from './SkillList.tsx';
import { BASIC_CHARACTER, charImgSrc } from './staffLook.ts';
import { useStaffStore } from './staffStore.ts';

const Plate = ({ officer }: { readonly officer: StaffRecord }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section className="hr-plate" style={{ borderColor: GRADE_COLOR[officer.grade] }}>
      {isOpen && officer.skills.length > 0 && <SkillList employee={officer} />}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color: GRADE_COLOR[officer.grade] }}>{officer.grade}</b>
        <span>{getEmpName(officer)}</span>
        <small>Lv.{officer.current_level}</small>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};

interface Props {
  readonly root: HTMLElement | null;
  readonly isCovered: boolean;
}

const Figure = ({ officer, root, isCovered }: Props & { readonly officer: StaffRecord }) => {
  const { said, answerClick, dismissBubble } = useHrSpeech();
  const picture = charImgSrc(officer) ?? BASIC_CHARACTER;
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'staff');
  const bubble = `staff-bubble company-bubble speech-bubble ${said?.isFading ? 'fading' : ''}`;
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

/** Who looks after the staff at the hub. */
export const HrOfficer = (place: Props) => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const employees = useStaffStore((staff) => staff.employees);
  const officer = selectHubOperatingHr(employees, hub);
  if (!officer) return <p className="no-officer">{t('hgr_no_staff')}</p>;
  return (
    <>
      <Figure officer={officer} {...place} />
      <Plate key={officer.hired_id} officer={officer} />
    </>
  );
};
