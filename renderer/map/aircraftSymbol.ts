/** Draws the symbol of an aircraft, which glides from each position to the next. */
import { type Marker, Point } from 'maplibre-gl';
import type { Position } from '../../rules/records/columnTypes.ts';
import { isWindowFocused } from '../attention.ts';
import { MAP_AIRCRAFT_ANIMATION_ID } from '../widgets/animationPause.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { type GameMap, moveMarker, textElement } from './gameMap.ts';

/**
 * The longest time in milliseconds for which the symbol glides to a new position. Without this limit, the glide would be very
 * slow after a long time without positions.
 */
const LONGEST_GLIDE_MS = 30_000;
/**
 * The longest distance in pixels over which the symbol glides. Over a longer one it jumps, because the new position belongs to
 * another flight.
 */
const LONGEST_GLIDE = 100;

/** Creates the symbol, with `name` next to it. */
export const createAircraftSymbol = (className: string, name = '') => {
  const element = textElement(`map-aircraft ${className}`, '');
  const sign = textElement('sign', '✈');
  element.append(sign);
  if (name) element.append(textElement('name', name));
  let glide: Animation | undefined;
  let offset = new Point(0, 0);
  let movedAt = performance.now();

  return {
    element,
    /** Turns the symbol to a heading in degrees. The symbol itself points to the east, so 90 is taken off. */
    turn: (heading: number): void => {
      sign.style.rotate = `${heading - 90}deg`;
    },
    /**
     * Lets the symbol glide to a new place. The glide takes as long as the time since the last position, so that the symbol
     * arrives when the next position is due.
     */
    glideTo: (map: GameMap, marker: Marker, place: Position): void => {
      const now = performance.now();
      const left = 1 - (glide?.effect?.getComputedTiming().progress ?? 1);
      const before = map.project(marker.getLngLat());
      moveMarker(marker, place);
      const jump = before.sub(map.project(marker.getLngLat()));
      offset = jump.mag() < LONGEST_GLIDE ? offset.mult(left).add(jump) : new Point(0, 0);
      glide?.cancel();
      // A gliding symbol makes the page draw every frame, so it only glides while the player can see the map.
      const isSeen = isWindowFocused() && element.checkVisibility();
      const duration = isSeen && !wantsLessMotion() ? Math.min(now - movedAt, LONGEST_GLIDE_MS) : 0;
      const way = [{ translate: `${offset.x}px ${offset.y}px` }, { translate: '0px 0px' }];
      glide = element.animate(way, { id: MAP_AIRCRAFT_ANIMATION_ID, duration });
      movedAt = now;
    },
  };
};
