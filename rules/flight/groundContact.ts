/** What an aircraft is doing on the ground. Missing and broken values prove nothing. Speeds in knots. */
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
  /** Within the arrival airport's radius. */
  readonly atArrivalClose: boolean;
  readonly onGround?: OnGround;
  readonly groundSpeed?: GroundSpeed;
}

export const isArrivalGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && isStoppedOnGroundTelemetry(onGround, groundSpeed);

export const isArrivalCompletionGroundContact = (contact: GroundContact & { readonly phase: MissionPhase }): boolean =>
  contact.phase === 'APPROACHING_ARRIVAL' && isArrivalGroundContact(contact);

/** Rolling out: slow enough to have the payment prepared. */
export const isArrivalPrepareGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && isRollingBelow(50, onGround, groundSpeed);

export const isLandingMusicGroundContact = ({ atArrivalClose, onGround, groundSpeed }: GroundContact): boolean =>
  atArrivalClose && onGround === true && (groundSpeed ?? Number.POSITIVE_INFINITY) <= 35;
