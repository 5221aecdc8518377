import { type Map as LeafletMap, type Marker, Popup } from 'leaflet';
import { type ReactNode, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';

interface Props {
  readonly map: LeafletMap;
  readonly marker: Marker;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Opens beside a marker and goes along with it. */
export const MarkerPopup = ({ map, marker, onClose, children }: Props) => {
  const [place] = useState(() => document.createElement('div'));
  useEffect(() => {
    const popup = new Popup({
      className: 'map-card',
      minWidth: 260,
      maxWidth: Math.min(420, window.innerWidth - 64),
      // Escape closes what lies over the map, and the screen only when there is nothing.
      closeOnEscapeKey: false,
      // The controls of the map stay free.
      autoPan: false,
      autoPanPaddingTopLeft: [84, 84],
      autoPanPaddingBottomRight: [24, 116],
    }).setContent(place);
    marker.bindPopup(popup).openPopup();
    popup.on('remove', onClose);
    // The view makes room for it once, and then goes where the player wants, not after the aircraft.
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
