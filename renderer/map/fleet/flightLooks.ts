/** The same on every base layer. */
import type { FlightLook } from './flightLayer.ts';

const CREW = '#4d8dff';
const CREW_LINE = 'rgba(77,141,255,0.50)';

/** On the world map and in a briefing: whoever knows them there finds them here. */
export const crewLook: FlightLook = {
  className: 'of-crew',
  color: CREW,
  line: { color: CREW_LINE, weight: 1.5, dashArray: '4 4' },
  dot: 4,
  zIndexOffset: -500,
};

/** On the map of the player's mission they stand back until one is chosen. */
export const missionCrewLook: FlightLook = {
  ...crewLook,
  line: { color: CREW_LINE, weight: 2, dashArray: '6 4', opacity: 0.5 },
  chosen: { opacity: 1 },
  zIndexOffset: 900,
};

export const transitLook: FlightLook = {
  className: 'in-transit',
  color: '#00e5ff',
  line: { color: 'rgba(0,229,255,0.70)', weight: 1.5 },
  dot: 4,
  zIndexOffset: -500,
};

/** Where an aircraft flew today. */
export const historyLook = { color: CREW, line: { color: CREW_LINE, weight: 2, opacity: 0.75 }, dot: 3 };
