/**
 * Who is asked outside of this machine, for maps, the weather and the time: settings, for the page's addresses and the
 * main process's. In development the local world answers in the place of them all.
 */
export const outsideHosts = {
  /** Styles, fonts and tiles of the vector maps. */
  vectorTiles: 'tiles.openfreemap.org',
  /** The terrain layer, under the subdomains a, b and c. */
  terrainTiles: 'tile.opentopomap.org',
  /** Weather reports of many airports at once. */
  weather: 'aviationweather.gov',
  /** The latest report of one station, for when the first fails. */
  weatherStations: 'tgftp.nws.noaa.gov',
  /** The player's latest flight plan, and the page on which he makes one. */
  flightPlans: 'www.simbrief.com',
  flightPlanDispatch: 'dispatch.simbrief.com',
  time: 'worldtimeapi.org',
  /** Tells the time too, among other things. */
  timeTrace: 'www.cloudflare.com',
} as const;
