import { getHubMechanicSeats } from '../../rules/fleet/mechanics.ts';
import { NamePlate } from '../employees/NamePlate.tsx';
import { useStaffStore } from '../employees/staffStore.ts';
import { useWeatherScene } from '../hub/weather/weatherScene.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { IdleCharacterPortrait } from '../texts/characters/IdleCharacterPortrait.tsx';
import { SpeechBubble } from '../texts/characters/SpeechBubble.tsx';
import { useCharacterBubbleLayout } from '../texts/characters/useCharacterBubbleLayout.ts';
import { t } from '../texts/texts.ts';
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
  /** The player looks at the company's own hangar. */
  readonly isOwn: boolean;
  /** Something lies over the portrait. */
  readonly isCovered: boolean;
}

/** The company's head mechanic, or the one of the airport where the player is. */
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
        <Figure key={picture} {...{ root, picture, isOwn, isCovered }} />
      )}
      {head ? (
        <NamePlate key={head.hired_id} employee={head} />
      ) : (
        <p className="name-plate">{t(isOwn ? 'hgr_mechanic_unassigned' : 'hgr_local_mechanic')}</p>
      )}
    </>
  );
};
