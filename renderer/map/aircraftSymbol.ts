/** Draws the symbol of an aircraft, which glides from each position to the next. */
import { type LatLngExpression, type Map as LeafletMap, type Marker, Point } from 'leaflet';
import { isWindowFocused } from '../attention.ts';
import { MAP_AIRCRAFT_ANIMATION_ID } from '../widgets/animationPause.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { createIconFromHtmlElement, textElement } from './gameMap.ts';

/**
 * The longest time in milliseconds for which the symbol glides to a new position. Without this limit, the glide would be very
 * slow after a long time without positions.
 */
const LONGEST_GLIDE_MS = 30_000;
/**
 * The longest distance in pixels over which the symbol glides. Over a longer one it jumps, because the new position is in another
 * copy of the world, or belongs to another flight.
 */
const LONGEST_GLIDE = 100;

/** Creates the symbol, with `name` next to it. `beside` moves both away from the aircraft's position by this many pixels. */
export const createAircraftSymbol = (className: string, name = '', beside?: { readonly right: number; readonly up: number }) => {
  const element = textElement(`map-aircraft ${className}`, '');
  const sign = textElement('sign', '✈');
  element.append(sign);
  if (name) element.append(textElement('name', name));
  let glide: Animation | undefined;
  let offset = new Point(0, 0);
  let movedAt = performance.now();

  return {
    icon: createIconFromHtmlElement(element, 24, beside),
    /** Turns the symbol to a heading in degrees. The symbol itself points to the east, so 90 is taken off. */
    turn: (heading: number): void => {
      sign.style.rotate = `${heading - 90}deg`;
    },
    /**
     * Lets the symbol glide to a new place. The glide takes as long as the time since the last position, so that the symbol
     * arrives when the next position is due.
     */
    glideTo: (map: LeafletMap, marker: Marker, place: LatLngExpression): void => {
      const now = performance.now();
      const left = 1 - (glide?.effect?.getComputedTiming().progress ?? 1);
      const jump = map.latLngToLayerPoint(marker.getLatLng()).subtract(map.latLngToLayerPoint(place));
      const isFlight = jump.distanceTo([0, 0]) < LONGEST_GLIDE;
      offset = isFlight ? offset.multiplyBy(left).add(jump) : new Point(0, 0);
      glide?.cancel();
      marker.setLatLng(place);
      // A gliding symbol makes the page draw every frame, so it only glides while the player can see the map.
      const isSeen = isWindowFocused() && element.checkVisibility();
      const duration = isSeen && !wantsLessMotion() ? Math.min(now - movedAt, LONGEST_GLIDE_MS) : 0;
      const way = [{ translate: `${offset.x}px ${offset.y}px` }, { translate: '0px 0px' }];
      glide = element.animate(way, { id: MAP_AIRCRAFT_ANIMATION_ID, duration });
      movedAt = now;
    },
  };
};
