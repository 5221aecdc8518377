/**
 * Before a mission departs with a leased aircraft, the server must reserve the aircraft for the mission ("bind" it). This file
 * decides whether the server still has to do so, and explains the server's refusals.
 */
import type { TextKeyWithValues } from '../missions/aircraftAndCrewEligibility.ts';
import type { ActiveMission } from '../records/mission.ts';
import { anything, parseAndCheckJson, shapeWithFields, text } from '../valueShapes.ts';

/** The server's refusal to reserve the aircraft. `message` can hold the details as JSON. */
type ReservationRefusal = Readonly<{ code?: string; message?: string }>;
type LeasedMission = Pick<ActiveMission, 'isCheckRide' | 'isCompetitive' | 'leaseAcceptance'>;

/** Whether the server still has to reserve the leased aircraft for the mission. `leaseAcceptance` shows that it has done so. */
export const mustReserveLeasedAircraft = ({ isCheckRide, leaseAcceptance }: LeasedMission, leased: boolean): boolean =>
  leased && !isCheckRide && !leaseAcceptance;

const refusal = shapeWithFields({ code: text, message: anything, reason: anything });

/** Reads the details of the refusal from `message`. If `message` is plain text and not JSON, only `code` is used. */
const refusalOf = ({ code = 'UNKNOWN', message }: ReservationRefusal) => {
  const { code: rule = code, message: detail, reason } = parseAndCheckJson(message, refusal) ?? {};
  return { code: rule, detail, reason };
};

/** The codes with which the server refuses a mission because it was accepted long ago, before the server recorded acceptances. */
const OUTDATED_ACCEPTANCE: readonly unknown[] = [
  'OFFER_REFRESH_REQUIRED',
  'LEGACY_LEASE_RECOVERY_REQUIRED',
  'ATOMIC_LEASE_ACCEPTANCE_REQUIRED',
];

const blockedTextKey = (reason: unknown) => {
  if (reason === 'LEASE_EXPIRED') return 'mkt_lease_expired';
  if (reason === 'LEASE_RETURNED') return 'mkt_lease_returned';
  return reason === 'MISSION_IN_PROGRESS' ? 'mas_lease_mission_active' : 'mas_lease_start_blocked';
};

type LeaseDepartureTextKey = ReturnType<typeof blockedTextKey> | 'mas_lease_acceptance_missing' | 'mas_departure_server_failed';

/** Returns the text that tells the player why the mission can't depart. */
export const explainReservationRefusal = (answer: ReservationRefusal): TextKeyWithValues<LeaseDepartureTextKey> => {
  const { code, detail, reason } = refusalOf(answer);
  if (OUTDATED_ACCEPTANCE.includes(detail)) return { textKey: 'mas_lease_acceptance_missing' };
  if (code === 'LEASE_START_BLOCKED') return { textKey: blockedTextKey(reason) };
  return { textKey: 'mas_departure_server_failed', values: { code } };
};

/** Returns the key of the text that is shown with the mission until it departs. */
export const leasePreflightLabel = ({ isCheckRide, isCompetitive, leaseAcceptance }: LeasedMission, leased: boolean) =>
  leased && !isCheckRide && !isCompetitive && !leaseAcceptance ? 'mas_lease_acceptance_check' : 'mas_accepted_waiting';
