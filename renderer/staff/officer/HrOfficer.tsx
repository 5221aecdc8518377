import { IdleCharacterPortrait } from '../../characters/IdleCharacterPortrait.tsx';
import { NamePlate } from '../../characters/NamePlate.tsx';
import { SpeechBubble } from '../../characters/SpeechBubble.tsx';
import { useCharacterBubbleLayout } from '../../characters/useCharacterBubbleLayout.ts';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../../looks/staffLook.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { useHrSpeech } from './useHrSpeech.ts';

/** For each screen, the substitute picture of HR officers who have none of their own. */
const STAND_IN = { staff: FALLBACK_CHARACTER_IMAGE, company: '/images/HR01.png' } as const;

interface Props {
  readonly officer: StaffRecord;
  readonly screen: keyof typeof STAND_IN;
  readonly root: HTMLElement | null;
  /** Whether something covers the portrait. If so, the portrait's animation pauses. */
  readonly isCovered: boolean;
}

/** Shows the HR officer, who comments on how the company is doing. */
export const HrOfficer = ({ officer, screen, root, isCovered }: Props) => {
  const { said, answerClick, dismissBubble } = useHrSpeech(screen);
  const picture = charImgSrc(officer) ?? STAND_IN[screen];
  useCharacterBubbleLayout(root, said?.text ?? null, picture, screen);
  return (
    <>
      <button type="button" className="room-figure hr-officer" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={getEmpName(officer) ?? ''} active={!isCovered} />
      </button>
      <SpeechBubble said={said} className="company-bubble" onDismiss={dismissBubble} />
      <NamePlate key={officer.hired_id} employee={officer} />
    </>
  );
};
