/** Bringing a new aircraft from its seller to the hub. It costs nothing. */

const USUAL_SPEED_KTS = 200;

/** Five times faster than the flight. Not rounded. */
export const calcNewDeliveryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number =>
  ((Math.max(0, distanceNm) / (cruiseSpeedKts || USUAL_SPEED_KTS)) * 3_600_000) / 5;
