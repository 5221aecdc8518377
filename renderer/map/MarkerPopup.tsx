import { type Marker, Popup } from 'leaflet';
import { type ReactNode, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';

interface Props {
  readonly marker: Marker;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Opens beside a marker and goes along with it. */
export const MarkerPopup = ({ marker, onClose, children }: Props) => {
  const [place] = useState(() => document.createElement('div'));
  useEffect(() => {
    const popup = new Popup({
      ...{ className: 'map-card', minWidth: 260, maxWidth: Math.min(420, window.innerWidth - 64) },
      // Escape closes what lies over the map, and the screen only when there is nothing.
      closeOnEscapeKey: false,
      // The controls of the map stay free.
      ...{ autoPanPaddingTopLeft: [24, 84], autoPanPaddingBottomRight: [24, 24] },
    }).setContent(place);
    marker.bindPopup(popup).openPopup();
    popup.on('remove', onClose);
    const resize = new ResizeObserver(() => popup.update());
    resize.observe(place);
    return () => {
      resize.disconnect();
      popup.off('remove', onClose);
      marker.closePopup().unbindPopup();
    };
  }, [marker, place, onClose]);
  return createPortal(children, place);
};
