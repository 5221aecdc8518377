import type { GameMap } from './gameMap.ts';

/**
 * Makes the markers inert while the map moves, so that nobody clicks one by chance. They stay active while one has the focus,
 * because an inert marker would lose the focus.
 */
export const bindMapMarkerMotionAccessibility = (map: GameMap): void => {
  const setInert = (isInert: boolean) => {
    for (const marker of map.getCanvasContainer().querySelectorAll<HTMLElement>('.maplibregl-marker')) marker.inert = isInert;
  };
  map.on('movestart', () => setInert(!map.getCanvasContainer().querySelector('.maplibregl-marker:focus')));
  map.on('moveend', () => setInert(false));
};
