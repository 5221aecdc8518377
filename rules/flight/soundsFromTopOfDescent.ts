/**
 * Tells when the player hears that the descent should begin, at the top of descent (TOD). Heights are in feet, distances in
 * nautical miles.
 */

const TOD_DESCENT_NM_PER_1000_FT = 3;
const TOD_APPROACH_BUFFER_NM = 10;
/** Within this distance of the arrival airport, the background music fades out. */
export const MUSIC_FADE_OUT_START_NM = 7;

const estimateTodDistanceNm = (currentAltitudeFt: number, destinationElevationFt: number): number | null => {
  const toLose = currentAltitudeFt - destinationElevationFt;
  return Number.isFinite(toLose) ? (Math.max(0, toLose) / 1000) * TOD_DESCENT_NM_PER_1000_FT + TOD_APPROACH_BUFFER_NM : null;
};

export const shouldPlayTodAlert = (flight: {
  readonly alreadyPlayed: boolean;
  readonly onGround: boolean;
  readonly remainingNm: number;
  readonly currentAltitudeFt: number;
  readonly destinationElevationFt: number;
}): boolean => {
  if (flight.alreadyPlayed || flight.onGround || !Number.isFinite(flight.remainingNm)) return false;
  const descentNm = estimateTodDistanceNm(flight.currentAltitudeFt, flight.destinationElevationFt);
  return descentNm !== null && flight.remainingNm <= descentNm;
};
