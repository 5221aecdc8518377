import { useEffect, useEffectEvent } from 'react';
import { isMissionFlightActive } from '../../../rules/flight/flightState.ts';
import { InFlightView } from '../../flight/InFlightView.tsx';
import type { AppTab } from '../../shell/game/tabs.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { Captain } from '../captain/Captain.tsx';
import { Dashboard } from '../dashboard/Dashboard.tsx';
import { EventLogPanel } from '../eventLog/EventLogPanel.tsx';
import { TutorialOverlay } from '../tutorial/TutorialOverlay.tsx';
import { getWeatherBg } from '../weather/airportLook.ts';
import { getCachedMetar } from '../weather/metarCache.ts';
import { parseMetar } from '../weather/metarReport.ts';
import { type AirportScene, useWeatherScene } from '../weather/weatherScene.ts';
import { AirportCard } from './AirportCard.tsx';
import './home.css';
import { Navigation } from './Navigation.tsx';
import { Rain, Snow } from './Precipitation.tsx';
import { useCurrentAirport } from './useCurrentAirport.ts';
import { WeatherCard } from './WeatherCard.tsx';
import { isSnowing } from './weatherFields.ts';

interface Props {
  readonly onNavigate: (tab: AppTab) => void;
  /** Told each time the kind of the player's airport becomes another. */
  readonly onAirportTypeChange: (type: string) => void;
}

const sceneCodes = { calm: [], rain: ['RA'], snow: ['SN'] } as const;

const pictureOf = ({ airport, backgroundWeather, time }: AirportScene): string =>
  getWeatherBg(airport.type, sceneCodes[backgroundWeather], airport.runwaySurfaces, time);

/** The airport where the player stands, and the way to every other screen. Speech bubbles avoid what has a `data-panel`. */
export const MainTab = ({ onNavigate, onAirportTypeChange }: Props) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  const scene = useWeatherScene().current;
  const airport = useCurrentAirport(icao);
  const metar = getCachedMetar(icao);
  const report = parseMetar(metar?.raw);
  const isSceneHere = scene.airport.icao === icao && scene.airport.type !== null;

  const mission = useMissionStore(({ activeMission }) => (isMissionFlightActive(activeMission) ? activeMission : null));
  const type = airport?.type;
  const tellType = useEffectEvent(onAirportTypeChange);
  useEffect(() => {
    if (type) tellType(type);
  }, [type]);

  return (
    <main className="home">
      {mission ? (
        <InFlightView mission={mission} airport={airport} />
      ) : (
        <>
          {isSceneHere && <img className="airport-picture" src={pictureOf(scene)} alt="" />}
          {scene.isRaining && <Rain />}
          {isSnowing(report) && <Snow />}
          <div className="dusk" />
          <Captain />
          <section className="airport" data-panel="airport">
            <AirportCard icao={icao} airport={airport} isHub={icao === hub} />
            <WeatherCard icao={icao} scene={scene} metar={metar} report={report} />
          </section>
        </>
      )}
      <TutorialOverlay />
      <EventLogPanel />
      <Dashboard />
      <div className="more" data-panel="more">
        <button type="button">{t('btn_event')}</button>
        <button type="button" onClick={() => onNavigate('leaderboard')}>
          🏆 {t('nav_leaderboard')}
        </button>
      </div>
      <Navigation onNavigate={onNavigate} />
      <footer>Wingloom 2026. Beta Version {window.appAPI.getVersion() || '0.0.0'}</footer>
    </main>
  );
};
