import { getHubMechanicSeats } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { IdleCharacterPortrait } from '../characters/IdleCharacterPortrait.tsx';
import { NamePlate } from '../characters/NamePlate.tsx';
import { SpeechBubble } from '../characters/SpeechBubble.tsx';
import { useCharacterBubbleLayout } from '../characters/useCharacterBubbleLayout.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { t } from '../texts/texts.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import './mechanic.css';
import { useMechanicSpeech } from './useMechanicSpeech.ts';

interface FigureProps {
  readonly root: HTMLElement | null;
  readonly picture: string;
  readonly isOwn: boolean;
  readonly isCovered: boolean;
}

const Figure = ({ root, picture, isOwn, isCovered }: FigureProps) => {
  const { said, answerClick, dismissBubble } = useMechanicSpeech(isOwn);
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'hangar');
  return (
    <>
      <button type="button" className="room-figure mechanic" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt="mechanic" active={!isCovered} />
      </button>
      <SpeechBubble said={said} className="hangar-bubble" onDismiss={dismissBubble} />
    </>
  );
};

interface Props {
  readonly root: HTMLElement | null;
  /** Whether the player looks at the company's own hangar. */
  readonly isOwn: boolean;
  /** Whether a dialog covers the mechanic. */
  readonly isCovered: boolean;
}

/** Shows the company's head mechanic, or a mechanic of the airport where the player is. */
export const Mechanic = ({ root, isOwn, isCovered }: Props) => {
  const hub = usePlayerStore((player) => player.hubIcaos[0] ?? null);
  const employees = useStaffStore((staff) => staff.employees);
  const { type } = useWeatherScene().current.airport;
  const [head] = isOwn ? getHubMechanicSeats(employees, hub) : [];
  const size = (type ?? 'small_airport').replace('_airport', '');
  const picture = isOwn
    ? `/images/CHARACTERS/mechanics/${head?.image_file}`
    : `/images/CHARACTERS/general_npc/hangar/${size}_general_mechanic.png`;
  return (
    <>
      {isOwn && !head ? (
        <p className="nobody">{t('hgr_no_staff')}</p>
      ) : (
        <Figure key={picture} root={root} picture={picture} isOwn={isOwn} isCovered={isCovered} />
      )}
      {head ? (
        <NamePlate key={head.hired_id} employee={head} />
      ) : (
        <p className="name-plate">{t(isOwn ? 'hgr_mechanic_unassigned' : 'hgr_local_mechanic')}</p>
      )}
    </>
  );
};
