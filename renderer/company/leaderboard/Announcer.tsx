import { useEffect, useRef, useState } from 'react';
import type { StaffRecord } from '../../employees/employeeRecord.ts';
import { BASIC_CHARACTER, charImgSrc } from '../../employees/staffLook.ts';
import { useStaffStore } from '../../employees/staffStore.ts';
import { GRADE_COLOR } from '../../hangar/gradeColors.ts';
import { pickRandom } from '../../texts/characters/dialogue.ts';
import { IdleCharacterPortrait } from '../../texts/characters/IdleCharacterPortrait.tsx';
import { LB_DIALOGUES } from '../../texts/characters/lines/hr.ts';
import { useCharacterBubbleLayout } from '../../texts/characters/useCharacterBubbleLayout.ts';
import { getEmpName } from '../../texts/recordTexts.ts';
import '../scene/hrOfficer.css';

const SHOWN_MS = 4000;
const FADE_MS = 300;

const useSpeech = () => {
  const openings = useRef(-1);
  const answers = useRef(-1);
  const [said, setSaid] = useState<{ readonly text: string; readonly isFading?: boolean } | null>(null);
  useEffect(() => setSaid({ text: pickRandom(LB_DIALOGUES.IDLE, openings) }), []);
  useEffect(() => {
    if (!said) return;
    const next = said.isFading ? null : { ...said, isFading: true };
    const step = setTimeout(() => setSaid(next), said.isFading ? FADE_MS : SHOWN_MS);
    return () => clearTimeout(step);
  }, [said]);
  return { said, answerClick: () => setSaid({ text: pickRandom(LB_DIALOGUES.CLICK, answers) }) };
};

interface Props {
  readonly root: HTMLElement | null;
}

const Figure = ({ officer, root }: Props & { readonly officer: StaffRecord }) => {
  const { said, answerClick } = useSpeech();
  const picture = charImgSrc(officer) ?? BASIC_CHARACTER;
  const name = getEmpName(officer) ?? '';
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'leaderboard');
  return (
    <>
      <button type="button" className="hr-officer" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={name} />
      </button>
      {said && (
        <p key={said.text} className={`company-bubble speech-bubble ${said.isFading ? 'fading' : ''}`}>
          {said.text}
        </p>
      )}
      <p className="hr-plate" style={{ borderColor: GRADE_COLOR[officer.grade] }}>
        <b style={{ color: GRADE_COLOR[officer.grade] }}>{officer.grade}</b>
        {name}
      </p>
    </>
  );
};

/** Who has pinned the ranking to the wall. */
export const Announcer = ({ root }: Props) => {
  const officer = useStaffStore(({ employees }) => employees.find(({ role, status }) => role === 'HR' && status === 'ASSIGNED'));
  return officer ? <Figure key={officer.hired_id} officer={officer} root={root} /> : null;
};
