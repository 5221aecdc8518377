import { useEffect, useRef } from 'react';
import { findFirstHr } from '../../../rules/staff/assignedHrStaff.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import '../../characters/namePlate.css';
import { pickRandom } from '../../characters/chooseDialogueLine.ts';
import { IdleCharacterPortrait } from '../../characters/IdleCharacterPortrait.tsx';
import { LB_DIALOGUES } from '../../characters/lines/hrAndLeaderboard.ts';
import { SpeechBubble } from '../../characters/SpeechBubble.tsx';
import { useCharacterBubbleLayout } from '../../characters/useCharacterBubbleLayout.ts';
import { useFadingSpeech } from '../../characters/useFadingSpeech.ts';
import { GRADE_COLOR } from '../../looks/employeeGradeColours.ts';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../../looks/staffLook.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';

const useSpeech = () => {
  const openings = useRef(-1);
  const answers = useRef(-1);
  const { said, say, dismiss } = useFadingSpeech();
  useEffect(() => say({ text: pickRandom(LB_DIALOGUES.IDLE, openings) }), [say]);
  return { said, dismiss, answerClick: () => say({ text: pickRandom(LB_DIALOGUES.CLICK, answers) }) };
};

interface Props {
  readonly root: HTMLElement | null;
}

const Figure = ({ officer, root }: Props & { readonly officer: StaffRecord }) => {
  const { said, dismiss, answerClick } = useSpeech();
  const picture = charImgSrc(officer) ?? FALLBACK_CHARACTER_IMAGE;
  const name = getEmpName(officer) ?? '';
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'leaderboard');
  return (
    <>
      <button type="button" className="room-figure hr-officer" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={name} />
      </button>
      <SpeechBubble said={said} className="company-bubble" onDismiss={dismiss} />
      <p className="name-plate" style={{ borderColor: GRADE_COLOR[officer.grade] }}>
        <b style={{ color: GRADE_COLOR[officer.grade] }}>{officer.grade}</b>
        {name}
      </p>
    </>
  );
};

/** Shows the company's first HR employee beside the ranking. */
export const LeaderboardHrOfficer = ({ root }: Props) => {
  const officer = useStaffStore(({ employees }) => findFirstHr(employees));
  return officer ? <Figure key={officer.hired_id} officer={officer} root={root} /> : null;
};
