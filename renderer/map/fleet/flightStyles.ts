/** The colours and lines of flights, which are the same on every base layer. */
import type { FlightStyle } from './drawFlightsOnMap.ts';

const CREW = '#4d8dff';
const CREW_LINE = 'rgba(77,141,255,0.50)';

/**
 * The look of hired crews' flights. It is the same on the world map and on the map of a mission offer, so that the player
 * recognises them.
 */
export const crewFlightStyle: FlightStyle = {
  className: 'of-crew',
  color: CREW,
  line: { color: CREW_LINE, width: 1.5, dash: [3.7, 1.7] },
  dot: 4,
  level: 0,
};

/** The look of hired crews' flights on the map of the player's mission, where they are pale until one is chosen. */
export const crewFlightStyleOnMissionMap: FlightStyle = {
  ...crewFlightStyle,
  line: { color: CREW_LINE, width: 2, dash: [4, 1], opacity: 0.5 },
  chosen: { color: CREW_LINE, width: 2, dash: [4, 1] },
  level: 2,
};

export const styleOfFlightsWithoutMission: FlightStyle = {
  className: 'in-transit',
  color: '#00e5ff',
  line: { color: 'rgba(0,229,255,0.70)', width: 1.5 },
  dot: 4,
  level: 0,
};

/** The look of the flights that an aircraft made today. */
export const flightHistoryStyle = { color: CREW, line: { color: CREW_LINE, width: 2, opacity: 0.75 }, dot: 3 };
