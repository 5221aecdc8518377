import { useEffect, useRef, useState } from 'react';
import { forgetParkedAircraftToShow } from '../state/placeToShowOnMap.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAirports } from '../state/referenceData.ts';
import { registerSubBackHandler } from '../state/tabsAndSubScreens.ts';
import { adaptKoreanParticle, t } from '../texts/texts.ts';
import { AirportSearch } from './AirportSearch.tsx';
import { Airports } from './Airports.tsx';
import { BaseLayerPicker } from './BaseLayerPicker.tsx';
import { createMapTileOptions } from './baseLayers.ts';
import { bindMapMarkerMotionAccessibility } from './disableMarkersWhileMapMoves.ts';
import { CompanyFlights } from './fleet/CompanyFlights.tsx';
import { createGameMap, type GameMap } from './gameMap.ts';
import { LiveUsers } from './live/LiveUsers.tsx';
import { CurrentAirportPanel, Legend, LiveUsersToggle, LocateButton } from './MapControls.tsx';
import { MissionRoute } from './MissionRoute.tsx';
import { closeMapPopups, handleMapClick } from './mapPopups.ts';
import { AircraftUsedByPlayer } from './own/AircraftUsedByPlayer.tsx';
import { PlayerAndHubMarkers } from './PlayerAndHubMarkers.tsx';
import { onMapClick } from './shapes.ts';
import { AirportPopup } from './travel/AirportPopup.tsx';
import { clearTravelMessages, useTravel } from './travel/playerTravel.ts';
import './worldMap.css';

const layers = createMapTileOptions(14);

/** The centre of the map when the player's airport isn't known. */
const somewhere = { lat: 37.4691, lon: 126.451 };

/** Creates the map around the airport where the player is. `map` is null until that airport has been loaded. */
const useWorldMap = () => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<GameMap | null>(null);
  useEffect(() => {
    let created: GameMap | undefined;
    let isOpen = true;
    const { currentAirportIcao: icao } = usePlayerStore.getState();
    const create = () => {
      if (!isOpen || !place.current) return;
      const airport = useAirports.getState()[icao];
      created = createGameMap(place.current, { center: airport ?? somewhere, zoom: 5, minZoom: 3 });
      onMapClick(created, handleMapClick);
      bindMapMarkerMotionAccessibility(created);
      setMap(created);
    };
    loadAirports([icao])
      .then(create)
      // React shows its message for a failed screen only for errors in a component.
      .catch((error) =>
        setMap(() => {
          throw error;
        }),
      );
    return () => {
      isOpen = false;
      created?.remove();
    };
  }, []);
  return { place, map };
};

const News = () => {
  const news = useTravel((travel) => travel.news);
  return (
    <p className="map-news" role="status">
      {news === 'blocked' && t('map_toast_blocked')}
      {news && news !== 'blocked' && (
        <>
          ✈️ <b>{news.movedTo}</b>
          {adaptKoreanParticle(news.movedTo, t('map_toast_moved'))}
        </>
      )}
    </p>
  );
};

const MapTab = () => {
  const { place, map } = useWorldMap();
  useEffect(() => {
    forgetParkedAircraftToShow();
    registerSubBackHandler(closeMapPopups);
    return () => {
      registerSubBackHandler(null);
      closeMapPopups();
      clearTravelMessages();
    };
  }, []);
  return (
    <div className="world-map" data-no-click-sound>
      <div ref={place} className="map" />
      <header>
        {map && <AirportSearch map={map} />}
        {map && <LocateButton map={map} />}
        <LiveUsersToggle />
        <BaseLayerPicker map={map} options={layers} />
      </header>
      <footer>
        <CurrentAirportPanel />
        <Legend />
      </footer>
      {map && (
        <>
          <Airports map={map} />
          <MissionRoute map={map} />
          <PlayerAndHubMarkers map={map} />
          <AircraftUsedByPlayer map={map} />
          <CompanyFlights map={map} />
          <LiveUsers map={map} />
        </>
      )}
      <AirportPopup />
      <News />
    </div>
  );
};

export default MapTab;
