import type { Map as LeafletMap } from 'leaflet';

/**
 * Makes the markers inert while the map moves, so that nobody clicks one by chance. They stay active while one has the focus:
 * focusing a marker moves the map, and an inert marker would lose the focus again.
 */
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
