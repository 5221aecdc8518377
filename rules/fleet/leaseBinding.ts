/** A mission with a leased aircraft is bound to the lease on the server before it departs, and released when given up. */
import type { Refusal } from '../missions/eligibility.ts';
import type { ActiveMission } from '../records/mission.ts';
import { anything, fields, readStored, text } from '../shapes.ts';

/** What the server answers to it: a refusal can carry the details as JSON in `message`. */
type BindingFailure = Readonly<{ code?: string; message?: string }>;
type LeasedMission = Pick<ActiveMission, 'isCheckRide' | 'isCompetitive' | 'leaseAcceptance'>;

/** Not when the server has recorded the acceptance of the mission. */
export const needsLeaseBinding = ({ isCheckRide, leaseAcceptance }: LeasedMission, leased: boolean): boolean =>
  leased && !isCheckRide && !leaseAcceptance;

const refusal = fields({ code: text, message: anything, reason: anything });

/** A message for people says nothing here: the code has to do. */
const refusalOf = ({ code = 'UNKNOWN', message }: BindingFailure) => {
  const { code: rule = code, message: detail, reason } = readStored(message, refusal) ?? {};
  return { code: rule, detail, reason };
};

/** Missions from before the server recorded the acceptance. */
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

/** Why a refused binding keeps the mission on the ground. */
export const explainLeaseRefusal = (answer: BindingFailure): Refusal<LeaseDepartureTextKey> => {
  const { code, detail, reason } = refusalOf(answer);
  if (OUTDATED_ACCEPTANCE.includes(detail)) return { textKey: 'mas_lease_acceptance_missing' };
  if (code === 'LEASE_START_BLOCKED') return { textKey: blockedTextKey(reason) };
  return { textKey: 'mas_departure_server_failed', values: { code } };
};

/** Text key for the mission's tag while it waits at the departure. */
export const leasePreflightLabel = ({ isCheckRide, isCompetitive, leaseAcceptance }: LeasedMission, leased: boolean) =>
  leased && !isCheckRide && !isCompetitive && !leaseAcceptance ? 'mas_lease_acceptance_check' : 'mas_accepted_waiting';
