import { type Marker, Popup } from 'maplibre-gl';
import { type ReactNode, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import type { GameMap } from './gameMap.ts';
import { onMapClick } from './shapes.ts';

interface Props {
  readonly map: GameMap;
  readonly marker: Marker;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** The pixels at the map's edges that its controls take. */
const edges = { top: 84, right: 24, bottom: 116, left: 84 };

/** Shows its children in a popup that moves along with the marker. */
export const MarkerPopup = ({ map, marker, onClose, children }: Props) => {
  const [place] = useState(() => document.createElement('div'));
  useEffect(() => {
    const popup = new Popup({
      className: 'map-card',
      maxWidth: `${Math.min(420, window.innerWidth - 64)}px`,
      anchor: 'bottom',
      offset: 14,
      // Otherwise a click on another marker would also close that marker's popup.
      closeOnClick: false,
      focusAfterOpen: false,
    }).setDOMContent(place);
    marker.setPopup(popup).togglePopup();
    popup.on('close', onClose);
    const leave = onMapClick(map, onClose);
    // When the popup grows, the map pans to show all of it, but only until the player has moved the map. Otherwise the map would
    // keep returning to the marker.
    const resize = new ResizeObserver(() => {
      const [box, around] = [popup.getElement().getBoundingClientRect(), map.getContainer().getBoundingClientRect()];
      const right = Math.max(0, box.right - around.right + edges.right) + Math.min(0, box.left - around.left - edges.left);
      const down = Math.max(0, box.bottom - around.bottom + edges.bottom) + Math.min(0, box.top - around.top - edges.top);
      if (right !== 0 || down !== 0) map.panBy([right, down]);
    });
    resize.observe(place);
    const letGo = () => resize.disconnect();
    const moves = [map.on('dragstart', letGo), map.on('zoomstart', letGo)];
    return () => {
      letGo();
      for (const move of moves) move.unsubscribe();
      leave();
      popup.off('close', onClose);
      marker.setPopup();
    };
  }, [map, marker, place, onClose]);
  return createPortal(children, place);
};
