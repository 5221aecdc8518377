import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { IdleCharacterPortrait } from '../characters/IdleCharacterPortrait.tsx';
import { NamePlate } from '../characters/NamePlate.tsx';
import { SpeechBubble } from '../characters/SpeechBubble.tsx';
import { useCharacterBubbleLayout } from '../characters/useCharacterBubbleLayout.ts';
import type { BriefingContext } from '../offers/briefing.ts';
import { useCompanyDispatcher } from '../offers/companyDispatcher.ts';
import { calcMissionTime } from '../offers/durationsAndLoads.ts';
import { useSelectedOffer } from '../offers/useSelectedOffer.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirports } from '../state/referenceData.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';
import './dispatcher.css';
import { useMissionTab } from '../state/missionTab.ts';
import { useDispatcherSpeech } from './useDispatcherSpeech.ts';

/**
 * Returns what the dispatcher needs to know to explain the offer. Returns null for offers that aren't explained, such as check
 * rides and contracts.
 */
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

interface Props {
  readonly root: HTMLElement | null;
  /** Whether the player sees the mission tab. */
  readonly isActive: boolean;
  /** Whether something covers the dispatcher's portrait. */
  readonly isCovered: boolean;
}

/** Shows the company's own dispatcher near the hub, and the airport's dispatcher elsewhere. */
export const Dispatcher = ({ root, isActive, isCovered }: Props) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const airportType = useAirports((airports) => airports[icao]?.type);
  const { best, isEffective } = useCompanyDispatcher();
  const own = isEffective && best?.image_file ? best : null;
  const screen = useMissionTab((tab) => tab.screen);
  const offer = useSelectedOffer();
  const briefing = useBriefing(offer);
  const briefed = isActive && offer && briefing ? { offer, ...briefing } : null;
  const { said, answerClick } = useDispatcherSpeech(own !== null, isActive && screen === 'list', briefed);

  const size = (airportType ?? 'medium_airport').replace('_airport', '');
  const picture = own
    ? `/images/CHARACTERS/dispatchers/${own.image_file}`
    : `/images/CHARACTERS/general_npc/mission/${size}_dispatcher.png`;
  const name = own ? (getEmpName(own) ?? '') : `${msfsAirportCode(icao)}${t('mls_local_dispatcher')}`;
  useCharacterBubbleLayout(root, said?.text ?? null, picture, 'mission', isActive);
  return (
    <>
      <button type="button" className="room-figure dispatcher" onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={name} active={isActive && !isCovered} />
      </button>
      {own ? (
        <NamePlate key={own.hired_id} employee={own} />
      ) : (
        <p className="name-plate">
          <small>DISPATCHER</small>
          {name}
        </p>
      )}
      <SpeechBubble said={said} className="mission-bubble" />
    </>
  );
};
