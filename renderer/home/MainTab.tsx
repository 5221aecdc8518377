import { type ComponentType, useEffect, useEffectEvent } from 'react';
import { isMissionFlightActive } from '../../rules/flight/restrictionsDuringMission.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { HiredCaptainPortrait } from '../captain/HiredCaptainPortrait.tsx';
import { CompanyDashboard } from '../dashboard/CompanyDashboard.tsx';
import { EventLogPanel } from '../eventLog/EventLogPanel.tsx';
import { InFlightView } from '../flight/InFlightView.tsx';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirport } from '../state/referenceData.ts';
import type { AppTab } from '../state/tabsAndSubScreens.ts';
import { t } from '../texts/texts.ts';
import { TutorialOverlay } from '../tutorial/TutorialOverlay.tsx';
import { getCachedMetar } from '../weather/metarCache.ts';
import { parseMetar } from '../weather/metarsAndFlightCategories.ts';
import { getWeatherBg } from '../weather/screenBackgroundsByWeather.ts';
import { type AirportScene, useWeatherScene } from '../weather/weatherScene.ts';
import { ErrorIsolatedParts } from '../widgets/ErrorBoundary.tsx';
import { AirportCard } from './AirportCard.tsx';
import './home.css';
import { Rain, Snow } from '../weather/Precipitation.tsx';
import { MissionScreenButton, Navigation } from './Navigation.tsx';
import { WeatherCard } from './WeatherCard.tsx';
import { isSnowing } from './weatherReportTexts.ts';

interface Props {
  readonly onNavigate: (tab: AppTab) => void;
  /** Called with the type of the player's airport, and again when it changes. */
  readonly onAirportTypeChange: (type: string) => void;
}

interface PanelProps extends Pick<Props, 'onNavigate'> {
  /** The airport where the player is. */
  readonly airport: AirportWithRunways | null;
}

const sceneCodes = { calm: [], rain: ['RA'], snow: ['SN'] } as const;

const pictureOf = ({ airport, backgroundWeather, time }: AirportScene): string =>
  getWeatherBg(airport.type, sceneCodes[backgroundWeather], airport.runwaySurfaces, time);

const useReport = () => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const scene = useWeatherScene().current;
  // `WeatherSceneProvider` loads the report into this cache.
  const metar = getCachedMetar(icao);
  return { icao, scene, metar, report: parseMetar(metar?.raw) };
};

const Sky = () => {
  const { icao, scene, report } = useReport();
  const isSceneHere = scene.airport.icao === icao && scene.airport.type !== null;
  return (
    <>
      {isSceneHere && <img className="airport-picture" src={pictureOf(scene)} alt="" />}
      {scene.isRaining && <Rain />}
      {isSnowing(report) && <Snow />}
      <div className="dusk" />
    </>
  );
};

const AirportPanel = ({ airport }: PanelProps) => {
  const { icao, scene, metar, report } = useReport();
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  return (
    <section className="airport" data-panel="airport">
      <AirportCard icao={icao} airport={airport} isHub={icao === hub} />
      <WeatherCard icao={icao} scene={scene} metar={metar} report={report} />
    </section>
  );
};

const Flight = ({ airport }: PanelProps) => {
  const mission = useMissionStore(({ activeMission }) => activeMission);
  return mission && <InFlightView mission={mission} airport={airport} />;
};

const More = ({ onNavigate }: PanelProps) => (
  <div className="more" data-panel="more">
    <button type="button">{t('btn_event')}</button>
    <button type="button" data-leads-to="leaderboard" onClick={() => onNavigate('leaderboard')}>
      🏆 {t('nav_leaderboard')}
    </button>
  </div>
);

/** The home screen's panels. Each key is the name of an area in the screen's grid. */
type Panels = Readonly<Record<string, ComponentType<PanelProps>>>;

const onGround: Panels = { sky: Sky, captain: HiredCaptainPortrait, airport: AirportPanel };
const inFlight: Panels = { airport: Flight };
const always: Panels = {
  tutorial: TutorialOverlay,
  log: EventLogPanel,
  dashboard: CompanyDashboard,
  more: More,
  ways: Navigation,
  mission: MissionScreenButton,
};

/**
 * Shows the player's airport, and the buttons to all other screens. Speech bubbles don't cover the elements with `data-panel`.
 */
export const MainTab = ({ onNavigate, onAirportTypeChange }: Props) => {
  const airport = useAirport(usePlayerStore((player) => player.currentAirportIcao));
  const isFlying = useMissionStore(({ activeMission }) => isMissionFlightActive(activeMission));
  const type = airport?.type;
  const tellType = useEffectEvent(onAirportTypeChange);
  useEffect(() => {
    if (type) tellType(type);
  }, [type]);

  const given = { airport, onNavigate };
  return (
    <main className="home">
      <ErrorIsolatedParts
        key={isFlying ? 'flight' : 'ground'}
        of="home"
        parts={isFlying ? inFlight : onGround}
        as="panel"
        given={given}
        isGrid
      />
      <ErrorIsolatedParts of="home" parts={always} as="panel" given={given} isGrid />
      <footer>Wingloom 2026. Beta Version {window.appAPI.getVersion() || '0.0.0'}</footer>
    </main>
  );
};
