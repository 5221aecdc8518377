/** Draws on the world map the aircraft that the player flies in the simulator. */
import type { Marker } from 'maplibre-gl';
import { calcBearing } from '../../../rules/flight/greatCircle.ts';
import { positionOfSample } from '../../../rules/flight/resumableFlightValidation.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../../state/playerFlightDiagnostics.ts';
import { useSimConnectStore } from '../../state/simConnectStore.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { addMarker, type GameMap, onMarkerPress } from '../gameMap.ts';
import { showOwnAircraft } from '../mapPopups.ts';

/** Whether the position is valid. The simulator can report impossible coordinates. */
export const isValidPosition = ({ latitude, longitude }: ReceivedFlightData): boolean =>
  Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180;

/** Returns why the aircraft can't be drawn, or null when it can. */
const findObstacle = (isFlying: boolean, sample: ReceivedFlightData | null) => {
  if (!isFlying) return 'NOT_FLYING';
  if (!sample) return 'NO_TELEMETRY';
  return isValidPosition(sample) ? null : 'INVALID_COORDINATES';
};

/** Draws the aircraft. Calls `onMarker` with each new marker, and with null when it is removed. */
export const createFlownAircraftMarker = (map: GameMap, centresAtStart: boolean, onMarker: (marker: Marker | null) => void) => {
  const symbol = createAircraftSymbol('flown-by-player');
  let drawn: { readonly marker: Marker; readonly mission: ActiveMission } | null = null;
  let last: ReceivedFlightData | null = null;
  let heading = 0;
  let isCentred = !centresAtStart;

  const turn = (sample: ReceivedFlightData): void => {
    const moved = last && (last.latitude !== sample.latitude || last.longitude !== sample.longitude);
    const flown = last && moved ? calcBearing(positionOfSample(last), positionOfSample(sample)) : Number.NaN;
    heading = [sample.heading, flown].find(Number.isFinite) ?? heading;
    last = sample;
    symbol.turn(heading);
  };

  return {
    draw: (): void => {
      const { activeMission: mission, phase } = useMissionStore.getState();
      const { flightData: sample } = useSimConnectStore.getState();
      const obstacle = findObstacle(mission !== null && phase !== 'COMPLETED', sample);
      if (obstacle || !mission || !sample) {
        if (!drawn) return;
        const context = {
          ...directFlightIdentity(mission ?? drawn.mission, phase),
          marker_reason: obstacle,
          observed_at: Date.now(),
        };
        recordDirectFlightDiagnostic({ event: 'MAP_MARKER_REMOVED', context });
        drawn.marker.remove();
        drawn = null;
        onMarker(null);
        return;
      }
      if (sample === last && drawn?.mission === mission) return;
      // If the map was opened to show something else, it doesn't move to the aircraft. Before the flight has begun, the aircraft can
      // be far away from where the player is in the game.
      const place = positionOfSample(sample);
      if (!isCentred && phase !== 'IDLE') map.jumpTo({ center: place });
      isCentred = true;
      turn(sample);
      if (drawn) {
        symbol.glideTo(map, drawn.marker, place);
        drawn = { ...drawn, mission };
        return;
      }
      const added = addMarker(map, place, symbol.element, { level: 5 });
      onMarkerPress(added, () => showOwnAircraft('flown'));
      drawn = { marker: added, mission };
      onMarker(added);
    },
    remove: (): void => {
      drawn?.marker.remove();
      drawn = null;
    },
  };
};
