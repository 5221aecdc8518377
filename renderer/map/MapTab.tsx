import type { Map as LeafletMap } from 'leaflet';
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
import { createGameMap } from './gameMap.ts';
import { LiveUsers } from './live/LiveUsers.tsx';
import { CurrentAirportPanel, Legend, LiveUsersToggle, LocateButton } from './MapControls.tsx';
import { MissionRoute } from './MissionRoute.tsx';
import { closeMapPopups, handleMapClick } from './mapPopups.ts';
import { AircraftUsedByPlayer } from './own/AircraftUsedByPlayer.tsx';
import { PlayerAndHubMarkers } from './PlayerAndHubMarkers.tsx';
import { AirportPopup } from './travel/AirportPopup.tsx';
import { clearTravelMessages, useTravel } from './travel/playerTravel.ts';
import './worldMap.css';

const layers = createMapTileOptions(14);

/** The centre of the map when the player's airport isn't known. */
const somewhere: [lat: number, lon: number] = [37.4691, 126.451];

/** Creates the map around the airport where the player is. `map` is null until that airport has been loaded. */
const useWorldMap = () => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<LeafletMap | null>(null);
  useEffect(() => {
    let created: LeafletMap | undefined;
    let isOpen = true;
    const { currentAirportIcao: icao } = usePlayerStore.getState();
    void loadAirports([icao]).then(() => {
      if (!isOpen || !place.current) return;
      const airport = useAirports.getState()[icao];
      created = createGameMap(place.current, { center: airport ? [airport.lat, airport.lon] : somewhere, zoom: 5, minZoom: 3 });
      created.on('click', handleMapClick);
      bindMapMarkerMotionAccessibility(created);
      setMap(created);
    });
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
