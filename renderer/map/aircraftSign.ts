/** The sign of an aircraft. Its place is news from time to time; in between it flies on. */
import { type LatLngExpression, type Map as LeafletMap, type Marker, Point } from 'leaflet';
import { isWatched } from '../attention.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { GLIDE } from '../widgets/restBehind.ts';
import { elementIcon, textElement } from './gameMap.ts';

/** The places of an aircraft are never further apart in time, */
const LONGEST_GLIDE_MS = 30_000;
/** nor in pixels: this one has been turned into another copy of the world, or comes from another flight. */
const LONGEST_GLIDE = 100;

/** A name stands beside it, and it may itself stand beside its place. */
export const createAircraftSign = (className: string, name = '', beside?: { readonly right: number; readonly up: number }) => {
  const element = textElement(`map-aircraft ${className}`, '');
  const sign = textElement('sign', '✈');
  element.append(sign);
  if (name) element.append(textElement('name', name));
  let glide: Animation | undefined;
  let offset = new Point(0, 0);
  let movedAt = performance.now();

  return {
    icon: elementIcon(element, 24, beside),
    /** Degrees clockwise from north; the sign itself looks to the right. */
    turn: (heading: number): void => {
      sign.style.rotate = `${heading - 90}deg`;
    },
    /** It arrives when the next news is due, as far as the last ones tell. */
    glideTo: (map: LeafletMap, marker: Marker, place: LatLngExpression): void => {
      const now = performance.now();
      const left = 1 - (glide?.effect?.getComputedTiming().progress ?? 1);
      const jump = map.latLngToLayerPoint(marker.getLatLng()).subtract(map.latLngToLayerPoint(place));
      const isFlight = jump.distanceTo([0, 0]) < LONGEST_GLIDE;
      offset = isFlight ? offset.multiplyBy(left).add(jump) : new Point(0, 0);
      glide?.cancel();
      marker.setLatLng(place);
      // Each frame of a glide costs the page one, also on a map behind another screen.
      const isSeen = isWatched() && element.checkVisibility();
      const duration = isSeen && !wantsLessMotion() ? Math.min(now - movedAt, LONGEST_GLIDE_MS) : 0;
      const way = [{ translate: `${offset.x}px ${offset.y}px` }, { translate: '0px 0px' }];
      glide = element.animate(way, { id: GLIDE, duration });
      movedAt = now;
    },
  };
};
