import { type Map as LeafletMap, type Marker, Popup } from 'leaflet';
import { type ReactNode, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';

interface Props {
  readonly map: LeafletMap;
  readonly marker: Marker;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Shows its children in a popup that moves along with the marker. */
export const MarkerPopup = ({ map, marker, onClose, children }: Props) => {
  const [place] = useState(() => document.createElement('div'));
  useEffect(() => {
    const popup = new Popup({
      className: 'map-card',
      minWidth: 260,
      maxWidth: Math.min(420, window.innerWidth - 64),
      // The game handles Escape itself: first it closes what lies over the map, and only then the map.
      closeOnEscapeKey: false,
      // The map only pans to the popup when the observer below turns `autoPan` on. The paddings keep the popup away from the
      // map's controls.
      autoPan: false,
      autoPanPaddingTopLeft: [84, 84],
      autoPanPaddingBottomRight: [24, 116],
    }).setContent(place);
    marker.bindPopup(popup).openPopup();
    popup.on('remove', onClose);
    // When the popup grows, the map pans to show all of it, but only until the player has moved the map. Otherwise the map would
    // keep returning to the marker.
    let makesRoom = true;
    const letGo = () => {
      makesRoom = false;
    };
    map.on('dragstart zoomstart', letGo);
    const resize = new ResizeObserver(() => {
      popup.options.autoPan = makesRoom;
      popup.update();
      popup.options.autoPan = false;
    });
    resize.observe(place);
    return () => {
      resize.disconnect();
      map.off('dragstart zoomstart', letGo);
      popup.off('remove', onClose);
      marker.closePopup().unbindPopup();
    };
  }, [map, marker, place, onClose]);
  return createPortal(children, place);
};
