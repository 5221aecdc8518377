/**
 * Tells whether missions can still begin with a leased aircraft, and whether its lease can be renewed. `now` is in milliseconds.
 */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';
import { isWornOut } from './aircraftLifetimeAndSellPrice.ts';

type Lease = Pick<OwnedAircraftRow, 'lease_due_at' | 'lease_renewal_pending'>;

/** Whether the week that the company has paid for is over. */
export const isLeaseTermExpired = ({ lease_due_at: due }: Pick<Lease, 'lease_due_at'>, now: ServerMs): boolean =>
  Boolean(due && parseServerTimeMs(due) <= now);

/** Whether the lease is over and can be renewed. The lease of a worn-out aircraft can't. */
export const isLeaseRenewable = (
  aircraft: Pick<OwnedAircraftRow, 'lease_due_at' | 'remaining_life_hours'>,
  now: ServerMs,
): boolean => isLeaseTermExpired(aircraft, now) && !isWornOut(aircraft);

/**
 * Whether no mission can begin with the aircraft, because its lease is over or the server already asks for the renewal. The
 * aircraft can still be moved and maintained.
 */
export const isLeaseExpired = (aircraft: Lease, now: ServerMs): boolean =>
  Boolean(aircraft.lease_due_at) && (aircraft.lease_renewal_pending === 1 || isLeaseTermExpired(aircraft, now));

/** Whether the lease has a new term since the player was asked to renew it. `askedDueAt` is the end of the earlier term. */
export const hasLeaseBeenRenewed = (
  aircraft: Pick<Lease, 'lease_due_at'> | undefined,
  askedDueAt: string,
  now: ServerMs,
): boolean => Boolean(aircraft?.lease_due_at && aircraft.lease_due_at !== askedDueAt && !isLeaseTermExpired(aircraft, now));

const HOUR_MS = 3_600_000;

/** Returns a text such as "3d 5h". A begun hour counts as a whole one. */
export const formatLeaseRemaining = (leaseDueAt: string | null | undefined, now: ServerMs): string | undefined => {
  const left = leaseDueAt ? parseServerTimeMs(leaseDueAt) - now : Number.NaN;
  if (!Number.isFinite(left)) return undefined;
  const hours = Math.max(0, Math.ceil(left / HOUR_MS));
  return `${Math.floor(hours / 24)}d ${hours % 24}h`;
};
