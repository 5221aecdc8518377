/** Tells what an aircraft is doing on the ground. If a value is missing, the functions return false. Speeds are in knots. */
import type { MissionPhase } from '../records/mission.ts';

type OnGround = boolean | null | undefined;
type GroundSpeed = number | null | undefined;

const isRollingBelow = (limitKts: number, onGround: OnGround, speed: GroundSpeed): boolean =>
  onGround === true && typeof speed === 'number' && speed >= 0 && speed < limitKts;

export const isStoppedOnGroundTelemetry = (onGround: OnGround, groundSpeed: GroundSpeed): boolean =>
  isRollingBelow(5, onGround, groundSpeed);

export const isTakeoffTelemetry = (groundSpeed: GroundSpeed, onGround: OnGround): boolean =>
  onGround === false && (groundSpeed ?? 0) > 50;

export interface GroundContact {
  /** Whether the aircraft is within the arrival airport's radius. */
  readonly atArrivalClose: boolean;
  readonly onGround?: OnGround;
  readonly groundSpeed?: GroundSpeed;
}

export const isArrivalGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && isStoppedOnGroundTelemetry(onGround, groundSpeed);

export const isArrivalCompletionGroundContact = (contact: GroundContact & { readonly phase: MissionPhase }): boolean =>
  contact.phase === 'APPROACHING_ARRIVAL' && isArrivalGroundContact(contact);

/**
 * Whether the aircraft is rolling out at the arrival airport, and is slow enough for the page to request the price of the flight.
 */
export const isArrivalPrepareGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && isRollingBelow(50, onGround, groundSpeed);

export const isLandingMusicGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && onGround === true && (groundSpeed ?? Number.POSITIVE_INFINITY) <= 35;
