/** Draws the aircraft of other players, and the route of the aircraft that the player has chosen. */
import type { Marker } from 'maplibre-gl';
import type { LiveUser } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import { t } from '../../texts/texts.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { addMarker, type GameMap, onMarkerPress } from '../gameMap.ts';
import { addRoutes, type RouteEnds, type RouteStyle } from '../routes.ts';
import { scheduleChunkedFrameWork } from '../workSpreadOverAnimationFrames.ts';

/** The colour of the other players' aircraft and routes. */
const LIVE = '#ff4fd8';
const liveStyle: RouteStyle = { color: LIVE, line: { color: LIVE, width: 2, dash: [3, 1], opacity: 0.9 }, dot: 4 };
const MARKERS_PER_FRAME = 40;

export const createLiveUserLayer = (map: GameMap, onChoose: (userId: number) => void) => {
  const markers = new Map<number, Marker>();
  const drawn = new Map<number, { readonly revision: number; readonly symbol: ReturnType<typeof createAircraftSymbol> }>();
  let work: ReturnType<typeof scheduleChunkedFrameWork> | undefined;

  const draw = ({ user_id: id, revision, heading, latitude: lat, longitude: lon, company_name }: LiveUser): void => {
    const symbol = drawn.get(id)?.symbol ?? createAircraftSymbol('of-player');
    symbol.turn(heading);
    const marker = markers.get(id);
    if (marker) symbol.glideTo(map, marker, { lat, lon });
    else {
      const added = addMarker(map, { lat, lon }, symbol.element, { level: 2 });
      onMarkerPress(added, () => onChoose(id));
      added.getElement().ariaLabel = company_name ?? t('map_live_unknown');
      markers.set(id, added);
    }
    drawn.set(id, { revision, symbol });
  };

  const drop = (id: number): void => {
    markers.get(id)?.remove();
    markers.delete(id);
    drawn.delete(id);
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
      const tasks = [...gone.map((id) => () => drop(id)), ...changed.map((user) => () => draw(user))];
      work = scheduleChunkedFrameWork(tasks, (task) => task(), MARKERS_PER_FRAME);
    },
    remove: (): void => {
      work?.cancel();
      for (const id of [...drawn.keys()]) drop(id);
    },
  };
};

/** Draws the route of the chosen player. Returns the function to remove it. */
export const attachLiveUserRoute = (map: GameMap, ends: RouteEnds): (() => void) => addRoutes(map, [ends], liveStyle);
