import { useState } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import type { EmployeeGrade, HiredEmployee } from '../../rules/records/staff.ts';
import type { BriefingContext } from '../offers/briefing.ts';
import { useDispatcherHere } from '../offers/dispatcherHere.ts';
import { calcMissionTime } from '../offers/figures.ts';
import { useAirports } from '../offers/referenceData.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { IdleCharacterPortrait } from '../texts/characters/IdleCharacterPortrait.tsx';
import { useCharacterBubbleLayout } from '../texts/characters/useCharacterBubbleLayout.ts';
import { getEmpName, getSkillName } from '../texts/recordTexts.ts';
import { t } from '../texts/texts.ts';
import './dispatcher.css';
import { useMissionTab } from './missionTab.ts';
import { useDispatcherSpeech } from './useDispatcherSpeech.ts';

const GRADE_COLOR: Readonly<Record<EmployeeGrade, string>> = { C: '#27ae60', R: '#4a90d9', SR: '#9b59b6', SSR: '#f0a500' };

/** Check rides and contracts explain themselves. */
const useBriefing = (offer: MissionOffer | null): BriefingContext | null => {
  const airports = useAirports();
  if (!offer || offer.isCheckRide || offer.isUnderground || offer.isCompetitive) return null;
  const [dep, arr] = [airports[offer.departure], airports[offer.arrival]];
  if (!dep || !arr) return null;
  const distNm = Math.round(haversineNm(dep.lat, dep.lon, arr.lat, arr.lon));
  return {
    destination: arr.municipality || arr.name || arr.icao,
    minutes: calcMissionTime(distNm, offer.resolvedCategory ?? offer.aircraftCategory, offer.cruiseSpeedKts),
  };
};

const Plate = ({ dispatcher }: { readonly dispatcher: HiredEmployee }) => {
  const [isOpen, setIsOpen] = useState(false);
  const { grade, skills } = dispatcher;
  return (
    <section className="dispatcher-plate" style={{ borderColor: GRADE_COLOR[grade] }}>
      {isOpen && skills.length > 0 && (
        <ul>
          {skills.map((skill) => {
            const skillGrade = skill.enhancement_grade ?? grade;
            return (
              <li key={skill.slot}>
                <b style={{ background: GRADE_COLOR[skillGrade] }}>{skill.slot === 0 ? t('skill_passive') : skillGrade}</b>
                {getSkillName(skill)}
              </li>
            );
          })}
        </ul>
      )}
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b style={{ color: GRADE_COLOR[grade] }}>{grade}</b>
        <span>{getEmpName(dispatcher)}</span>
        <i aria-hidden>{isOpen ? '▲' : '▼'}</i>
      </button>
    </section>
  );
};

interface Props {
  readonly root: HTMLElement | null;
  /** The player looks at the tab. */
  readonly isActive: boolean;
  /** Something lies over the portrait. */
  readonly isCovered: boolean;
}

/** The company's own dispatcher where he reaches, else the one of the airport. */
export const Dispatcher = ({ root, isActive, isCovered }: Props) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const airportType = useAirports((airports) => airports[icao]?.type);
  const { best, isEffective } = useDispatcherHere();
  const own = isEffective && best?.image_file ? best : null;
  const { screen, offer } = useMissionTab();
  const briefing = useBriefing(offer);
  const { line, answerClick } = useDispatcherSpeech(own !== null, isActive && screen === 'list', isActive ? briefing : null);

  const size = (airportType ?? 'medium_airport').replace('_airport', '');
  const picture = own
    ? `/images/CHARACTERS/dispatchers/${own.image_file}`
    : `/images/CHARACTERS/general_npc/mission/${size}_dispatcher.png`;
  const name = own ? (getEmpName(own) ?? '') : `${icao}${t('mls_local_dispatcher')}`;
  useCharacterBubbleLayout(root, line, picture, 'mission', isActive);
  return (
    <>
      <button type="button" className="dispatcher" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={name} active={isActive && !isCovered} />
      </button>
      {own ? (
        <Plate key={own.hired_id} dispatcher={own} />
      ) : (
        <p className="dispatcher-plate">
          <small>DISPATCHER</small>
          {name}
        </p>
      )}
      {line && (
        <p key={line} className="mission-bubble speech-bubble">
          {line}
        </p>
      )}
    </>
  );
};
