import type { CSSProperties } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import type { AirportType } from '../../rules/records/airports.ts';
import { AP_TYPE_LABEL } from '../looks/airportLook.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAirport, useAirports } from '../state/referenceData.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { AIRPORT_TYPE_COLOR } from './airportDots.ts';
import { flyTo, type GameMap, getZoomLevel } from './gameMap.ts';
import { useLiveMapStore } from './live/liveMapStore.ts';

/**
 * Returns the aircraft's position during a flight. Otherwise returns the airport where the aircraft is parked or, without an
 * aircraft, the airport where the player is.
 */
const findPlayer = async () => {
  const { activeMission, phase } = useMissionStore.getState();
  const { flightData } = useSimConnectStore.getState();
  const isUnderWay = activeMission !== null && phase !== 'IDLE' && phase !== 'COMPLETED';
  // A latitude of 0 degrees means that the simulator is still loading, and doesn't have the aircraft's position yet.
  if (isUnderWay && flightData?.latitude) return positionOfSample(flightData);
  const { aircraft, assignedAircraftId, currentAirportIcao } = usePlayerStore.getState();
  const icao = aircraft.find(({ id }) => id === assignedAircraftId)?.parked_icao || currentAirportIcao;
  await loadAirports([icao]);
  return useAirports.getState()[icao];
};

export const LocateButton = ({ map }: { readonly map: GameMap }) => {
  const locate = async () => {
    const place = await findPlayer();
    if (place && map.getContainer().isConnected) flyTo(map, place, Math.max(getZoomLevel(map), 7), 0.8);
  };
  return (
    <button type="button" className="map-options" title={t('map_locate_title')} onClick={() => void locate()}>
      {t('map_locate_btn')}
    </button>
  );
};

export const LiveUsersToggle = () => {
  const { enabled, setEnabled } = useLiveMapStore();
  return (
    <button
      type="button"
      className="map-options live-toggle"
      aria-pressed={enabled}
      title={t('map_live_users_title')}
      onClick={() => setEnabled(!enabled)}
    >
      {t('map_live_users')}
    </button>
  );
};

const legend: readonly (readonly [TextKey, string])[] = [
  ['map_legend_current', '#e05c00'],
  ...(
    [
      ['large_airport', 'map_legend_large'],
      ['medium_airport', 'map_legend_medium'],
      ['small_airport', 'map_legend_small'],
    ] as const satisfies readonly (readonly [AirportType, TextKey])[]
  ).map(([type, name]) => [name, AIRPORT_TYPE_COLOR[type]] as const),
];

export const Legend = () => {
  const hubs = usePlayerStore(({ hubIcaos }) => hubIcaos.length);
  return (
    <aside className="panel map-legend">
      {legend.map(([name, color]) => (
        <span key={name} style={{ '--dot': color } as CSSProperties}>
          {t(name)}
        </span>
      ))}
      <span className="hub">{fill(t('map_legend_hub'), { n: hubs })}</span>
      <small>{t('map_legend_hint')}</small>
    </aside>
  );
};

export const CurrentAirportPanel = () => {
  const icao = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  const airport = useAirport(icao);
  const [runway] = airport?.runways ?? [];
  const { municipality = '', name = '–' } = airport ?? {};
  return (
    <section className="panel current-location">
      <small>{t('map_hud_current')}</small>
      <h2>
        {msfsAirportCode(icao)} {airport && <small>{AP_TYPE_LABEL[airport.type]}</small>}
      </h2>
      {/* The town is left out when the airport's name contains it, as most names do. */}
      <p>{name.includes(municipality) ? name : `${municipality} ${name}`}</p>
      {runway && (
        <small>{[runway.surface, runway.length_ft && `${formatNumber(runway.length_ft)}ft`].filter(Boolean).join(' · ')}</small>
      )}
    </section>
  );
};
