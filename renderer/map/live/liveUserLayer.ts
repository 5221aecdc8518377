/** Draws the aircraft of other players, and the route of the aircraft that the player has chosen. */
import type { Map as LeafletMap } from 'leaflet';
import { greatCircleRoute } from '../../../rules/flight/greatCircle.ts';
import type { LiveUser } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import { t } from '../../texts/texts.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { coordinatesInNearestWorldCopy, createMarkers, onMapMove, onMarkerPress } from '../gameMap.ts';
import { createRoute, type RouteEnds, type RouteStyle } from '../routes.ts';
import { scheduleChunkedFrameWork } from '../workSpreadOverAnimationFrames.ts';

/** The colour of the other players' aircraft and routes. */
const LIVE = '#ff4fd8';
const liveStyle: RouteStyle = { color: LIVE, line: { color: LIVE, weight: 2, dashArray: '4 4', opacity: 0.9 }, dot: 4 };
const MARKERS_PER_FRAME = 40;

const placeOf = ({ latitude: lat, longitude: lon }: LiveUser) => ({ lat, lon });

export const createLiveUserLayer = (map: LeafletMap, onChoose: (userId: number) => void) => {
  const { markers, ...layer } = createMarkers<number>(map);
  const drawn = new Map<number, { readonly revision: number; readonly symbol: ReturnType<typeof createAircraftSymbol> }>();
  let work: ReturnType<typeof scheduleChunkedFrameWork> | undefined;

  const draw = (user: LiveUser): void => {
    const { user_id: id, revision, heading } = user;
    const symbol = drawn.get(id)?.symbol ?? createAircraftSymbol('of-player');
    symbol.turn(heading);
    const marker = markers.get(id);
    if (marker) symbol.glideTo(map, marker, coordinatesInNearestWorldCopy(map, placeOf(user)));
    else {
      const added = onMarkerPress(layer.put(id, placeOf(user), { icon: symbol.icon, zIndexOffset: 1200 }), () => onChoose(id));
      added.getElement()?.setAttribute('aria-label', user.company_name ?? t('map_live_unknown'));
    }
    drawn.set(id, { revision, symbol });
  };

  return {
    markers,
    /**
     * Draws the other players' aircraft, a few in each frame. If the next call comes before all are drawn, that call draws the
     * rest.
     */
    show: (users: Readonly<Record<number, LiveUser>>): void => {
      work?.cancel();
      const gone = [...drawn.keys()].filter((id) => !users[id]);
      const changed = Object.values(users).filter((user) => drawn.get(user.user_id)?.revision !== user.revision);
      const tasks = [
        ...gone.map((id) => () => {
          layer.drop(id);
          drawn.delete(id);
        }),
        ...changed.map((user) => () => draw(user)),
      ];
      work = scheduleChunkedFrameWork(tasks, (task) => task(), MARKERS_PER_FRAME);
    },
    remove: (): void => {
      work?.cancel();
      layer.remove();
    },
  };
};

/** The map repeats the world to the east and west. Draws the route in each visible copy. Returns the function to remove it. */
export const attachLiveUserRoute = (map: LeafletMap, ends: RouteEnds): (() => void) => {
  const copies = new Map<number, ReturnType<typeof createRoute>>();
  const longitudes = greatCircleRoute(ends.from, ends.to).map(([, lon]) => lon);
  const [west, east] = [Math.min(...longitudes), Math.max(...longitudes)];
  const draw = (): void => {
    const bounds = map.getBounds();
    const first = Math.ceil((bounds.getWest() - east) / 360);
    const last = Math.floor((bounds.getEast() - west) / 360);
    for (const [turn, { layers }] of copies) {
      if (turn >= first && turn <= last) continue;
      layers.remove();
      copies.delete(turn);
    }
    for (let turn = first; turn <= last; turn += 1) {
      if (copies.has(turn)) continue;
      const route = createRoute(ends, liveStyle);
      route.turnTo(ends.from.lon + 360 * turn);
      route.layers.addTo(map);
      copies.set(turn, route);
    }
  };
  const unfollow = onMapMove(map, draw);
  return () => {
    unfollow();
    for (const { layers } of copies.values()) layers.remove();
    copies.clear();
  };
};
