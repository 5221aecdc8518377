/** Whether a leased aircraft may still be used, and whether its lease can be renewed. `now` in milliseconds. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';
import { isWornOut } from './airframe.ts';

type Lease = Pick<OwnedAircraftRow, 'lease_due_at' | 'lease_renewal_pending'>;

/** Its week is over. */
export const isLeaseTermExpired = ({ lease_due_at: due }: Pick<Lease, 'lease_due_at'>, now: ServerMs): boolean =>
  Boolean(due && parseServerTimeMs(due) <= now);

/** Nobody pays for another week of an aircraft that can't fly any more. */
export const isLeaseRenewable = (
  aircraft: Pick<OwnedAircraftRow, 'lease_due_at' | 'remaining_life_hours'>,
  now: ServerMs,
): boolean => isLeaseTermExpired(aircraft, now) && !isWornOut(aircraft);

/**
 * Nobody takes off with it: the server can ask for the renewal before the term is over. It may still be moved, home or
 * anywhere else, and go to the workshop.
 */
export const isLeaseExpired = (aircraft: Lease, now: ServerMs): boolean =>
  Boolean(aircraft.lease_due_at) && (aircraft.lease_renewal_pending === 1 || isLeaseTermExpired(aircraft, now));

/** Since the player was asked about the term that ends at `askedDueAt`, by a late answer or by the server itself. */
export const isLeaseRenewed = (aircraft: Pick<Lease, 'lease_due_at'> | undefined, askedDueAt: string, now: ServerMs): boolean =>
  Boolean(aircraft?.lease_due_at && aircraft.lease_due_at !== askedDueAt && !isLeaseTermExpired(aircraft, now));

const HOUR_MS = 3_600_000;

/** Such as "3d 5h", begun hours counted whole. */
export const formatLeaseRemaining = (leaseDueAt: string | null | undefined, now: ServerMs): string | undefined => {
  const left = leaseDueAt ? parseServerTimeMs(leaseDueAt) - now : Number.NaN;
  if (!Number.isFinite(left)) return undefined;
  const hours = Math.max(0, Math.ceil(left / HOUR_MS));
  return `${Math.floor(hours / 24)}d ${hours % 24}h`;
};
