import type { Map as LeafletMap } from 'leaflet';

/** While the map moves nobody hits a marker by chance. The one with the focus keeps it: it moves the map itself. */
export const bindMapMarkerMotionAccessibility = (map: LeafletMap): (() => void) => {
  const markers = map.getPane('markerPane');
  if (!markers) return () => undefined;
  const before = markers.inert;
  const rest = () => {
    markers.inert = before;
  };
  const move = () => {
    if (!markers.contains(document.activeElement)) markers.inert = true;
  };
  map.on('movestart', move).on('moveend', rest);
  return () => {
    map.off('movestart', move).off('moveend', rest);
    rest();
  };
};
