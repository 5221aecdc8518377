import { Control, DomUtil, type Map as LeafletMap } from 'leaflet';

const ZoomLevel = Control.extend({
  options: { position: 'topleft' },
  onAdd: (map: LeafletMap) => {
    const element = DomUtil.create('output', 'zoom-level');
    const show = () => {
      element.textContent = String(Math.round(map.getZoom()));
    };
    map.on('zoomend', show);
    show();
    return element;
  },
});

/** Shows the zoom level below the zoom buttons. */
export const attachZoomLevelIndicator = (map: LeafletMap): void => {
  new ZoomLevel().addTo(map);
};
