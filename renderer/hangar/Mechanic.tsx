import { useState } from 'react';
import { getHubMechanicSeats } from '../../rules/fleet/mechanics.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { useStaffStore } from '../employees/staffStore.ts';
import { useWeatherScene } from '../hub/weather/weatherScene.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { IdleCharacterPortrait } from '../texts/characters/IdleCharacterPortrait.tsx';
import { useCharacterBubbleLayout } from '../texts/characters/useCharacterBubbleLayout.ts';
import { getEmpName, getSkillName } from '../texts/recordTexts.ts';
import { t } from '../texts/texts.ts';
import { GRADE_COLOR } from './gradeColors.ts';
import './mechanic.css';
import { useMechanicSpeech } from './useMechanicSpeech.ts';

const Plate = ({ mechanic }: { readonly mechanic: HiredEmployee }) => {
  const [isOpen, setIsOpen] = useState(false);
  const { grade, skills, current_level } = mechanic;
  return (
    <section className="mechanic-plate" style={{ borderColor: GRADE_COLOR[grade] }}>
      {isOpen && skills.length > 0 && (
        <ul>
          {skills.map((skill) => {
            const skillGrade = skill.enhancement_grade ?? grade;
            return (
              <li key={skill.slot}>
                <b style={{ background: GRADE_COLOR[skillGrade] }}>{skill.slot === 0 ? t('hgr_passive') : skillGrade}</b>
                {getSkillName(skill)}
              </li>
            );
          })}
        </ul>
      )}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color: GRADE_COLOR[grade] }}>{grade}</b>
        <span>{getEmpName(mechanic)}</span>
        <small>Lv.{current_level}</small>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};

interface FigureProps {
  readonly root: HTMLElement | null;
  readonly picture: string;
  readonly isOwn: boolean;
  readonly isCovered: boolean;
}

const Figure = ({ root, picture, isOwn, isCovered }: FigureProps) => {
  const { said, answerClick, dismissBubble } = useMechanicSpeech(isOwn);
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'hangar');
  const bubble = `hangar-bubble speech-bubble ${said?.isFading ? 'fading' : ''}`;
  return (
    <>
      <button type="button" className="mechanic" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt="mechanic" active={!isCovered} />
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
        <p className="no-mechanic">{t('hgr_no_staff')}</p>
      ) : (
        <Figure key={picture} {...{ root, picture, isOwn, isCovered }} />
      )}
      {head ? (
        <Plate key={head.hired_id} mechanic={head} />
      ) : (
        <p className="mechanic-plate">{t(isOwn ? 'hgr_mechanic_unassigned' : 'hgr_local_mechanic')}</p>
      )}
    </>
  );
};
