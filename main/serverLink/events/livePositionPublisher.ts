/** Shows the player's flight on the maps of other players, while the page allows it. */
import type { LiveFlightDetails, LiveFlightRoute } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import type { FlightData } from '../../../rules/records/simulatorMessages.ts';
import { errorText } from '../../errorText.ts';
import { isNumber, textOrEmpty } from '../../readUntypedValues.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import { parseLiveFlightDetails, parseLiveFlightRoute } from './eventSocketMessages.ts';
import type { LiveClientFrame } from './serverEventConnection.ts';

interface LivePositionServices extends Pick<SharedServices, 'clock'> {
  /** Returns true when the frame was handed to an open connection. */
  readonly send: (frame: LiveClientFrame) => boolean;
  /** Returns null when the aircraft has no name. Can throw. */
  readonly resolveAircraftName: (sample: FlightData) => string | null;
}

/**
 * A position goes out only while both the mission and the connection are active. The two are
 * switched independently and in either order, and samples that arrive in the meantime are dropped,
 * not queued.
 */
export interface LivePositionPublisher {
  /** `route` and `details` come from the page. Each counts as null when it is invalid. */
  setMissionActive(active: boolean, route: unknown, details: unknown): void;
  setConnectionActive(active: boolean): void;
  /** To be called when the backend or the simulator is gone. */
  telemetryUnavailable(): void;
  /** Returns whether a position was sent. */
  handleTelemetry(sample: FlightData): boolean;
}

const LIVE_POSITION_INTERVAL_MS = 15_000;

/**
 * Both ends are included: latitude 90 passes, 91 doesn't.
 */
const isBetween = (value: unknown, lowest: number, highest: number): boolean =>
  isNumber(value) && value >= lowest && value <= highest;

/**
 * Altitude and heading have no range here, since any heading is brought into 0 to 360 before
 * sending. The upper limit for the ground speed only keeps out Infinity.
 */
const validTelemetry = ({ latitude, longitude, altitude, heading, groundSpeed }: FlightData): boolean =>
  isBetween(latitude, -90, 90) &&
  isBetween(longitude, -180, 180) &&
  [altitude, heading].every(isNumber) &&
  isBetween(groundSpeed, 0, Number.MAX_VALUE);

/** Returns a string that identifies the kind of aircraft, whatever its livery. */
const identityOf = ({ title, atcType, atcModel }: FlightData): string =>
  JSON.stringify([title, atcType, atcModel].map((part) => textOrEmpty(part).trim()));

/**
 * Compares the JSON text, so equal values in separate objects count as the same.
 */
const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

export const createLivePositionPublisher = (services: LivePositionServices): LivePositionPublisher => {
  const { send, clock } = services;
  let isMissionActive = false;
  let isConnectionActive = false;
  // Negative infinity lets the next valid sample through at once.
  let nextSendAt = Number.NEGATIVE_INFINITY;
  // Whether a position has gone out since the last fresh start. Without it, an end would be
  // reported for a flight that was never shown.
  let hasSent = false;
  let lastIdentity = '';
  // Stays true until a frame with the route and the details has been handed over, so a failed
  // attempt doesn't lose them.
  let isMetadataDirty = true;
  let route: LiveFlightRoute | null = null;
  let details: LiveFlightDetails | null = null;

  // Keeps the route and the details themselves, so that the next position can carry them again.
  const beginAnew = (): void => {
    hasSent = false;
    nextSendAt = Number.NEGATIVE_INFINITY;
    lastIdentity = '';
    isMetadataDirty = true;
  };
  const endPresence = (): void => {
    // Has to come before `beginAnew`, which clears `hasSent`.
    if (isConnectionActive && hasSent) send({ kind: 'player_live_end' });
    beginAnew();
  };

  // A missing name, a blank one and a failed lookup all give an empty string, on which the caller
  // drops the sample.
  const findName = (sample: FlightData): string => {
    try {
      return textOrEmpty(services.resolveAircraftName(sample)).trim();
    } catch (error) {
      console.warn('[live-map] aircraft name resolution failed', errorText(error));
      return '';
    }
  };

  return {
    setMissionActive: (active, givenRoute, givenDetails) => {
      const next = {
        route: active ? parseLiveFlightRoute(givenRoute) : null,
        details: active ? parseLiveFlightDetails(givenDetails) : null,
      };
      // Must compare before the next line overwrites the old values. A route changed in
      // mid-mission doesn't cut the interval short; it goes out with the next position that is
      // due.
      if (!isSame(next, { route, details })) isMetadataDirty = true;
      ({ route, details } = next);
      if (active === isMissionActive) return;
      isMissionActive = active;
      if (active) nextSendAt = Number.NEGATIVE_INFINITY;
      else endPresence();
    },
    setConnectionActive: (active) => {
      if (active === isConnectionActive) return;
      isConnectionActive = active;
      // Runs on connecting and on disconnecting alike. No end frame is sent here, and the first
      // position on a new connection repeats the name, the route and the details.
      beginAnew();
    },
    telemetryUnavailable: endPresence,
    handleTelemetry: (sample) => {
      if (!isMissionActive || !isConnectionActive || clock.monotonicNow() < nextSendAt || !validTelemetry(sample)) return false;
      // Set before the name lookup and the sending, so a failure at either is also retried only
      // after 15 s, not on every sample.
      nextSendAt = clock.monotonicNow() + LIVE_POSITION_INTERVAL_MS;
      const identity = identityOf(sample);
      // Undefined means that the name is unchanged and is left out of the frame.
      const aircraft_name = isMetadataDirty || identity !== lastIdentity ? findName(sample) : undefined;
      // An aircraft without a name is not shown.
      if (aircraft_name === '') return false;
      const { latitude, longitude, altitude, heading, groundSpeed: ground_speed } = sample;
      // In JavaScript, % keeps the sign, hence the added 360: heading -10 becomes 350, and 725
      // becomes 5.
      const sent = send({
        kind: 'player_live_position',
        latitude,
        longitude,
        altitude,
        ground_speed,
        heading: ((heading % 360) + 360) % 360,
        ...(aircraft_name !== undefined && { aircraft_name }),
        ...(isMetadataDirty && { route, details }),
      });
      // Leaves the metadata flag and the last identity alone, so the next attempt sends everything
      // again.
      if (!sent) return false;
      hasSent = true;
      isMetadataDirty = false;
      lastIdentity = identity;
      return true;
    },
  };
};
