/**
 * The outside services that the page and the main process ask for maps, the weather, flight plans and the time. In development,
 * `gameServer/simulatedOutsideServices.ts` answers in their place.
 */
export const outsideHosts = {
  /** Styles, fonts and tiles of the vector maps. */
  vectorTiles: 'tiles.openfreemap.org',
  /** The terrain layer, under the subdomains a, b and c. */
  terrainTiles: 'tile.opentopomap.org',
  /** Weather reports of many airports at once. */
  weather: 'aviationweather.gov',
  /** The latest weather report of one airport. It is asked for when `weather` fails. */
  weatherStations: 'tgftp.nws.noaa.gov',
  /** The player's latest flight plan. `flightPlanDispatch` is the page on which the player makes one. */
  flightPlans: 'www.simbrief.com',
  flightPlanDispatch: 'dispatch.simbrief.com',
  time: 'worldtimeapi.org',
  /** A second source of the current time. It is asked when `time` fails. */
  timeTrace: 'www.cloudflare.com',
} as const;
