/** How long it takes to bring a new aircraft from its seller to the hub. The delivery costs nothing. */

const USUAL_SPEED_KTS = 200;

/** Returns a fifth of the time that the flight would take, not rounded. */
export const calcNewDeliveryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number =>
  ((Math.max(0, distanceNm) / (cruiseSpeedKts || USUAL_SPEED_KTS)) * 3_600_000) / 5;
