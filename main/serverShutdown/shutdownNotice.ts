/** Reads the game server's announcements that it will shut down. */
import type { MaintenanceNotice } from '../../bridge/serverShutdownAndFlightPay.ts';
import { fieldsOf } from '../readUntypedValues.ts';

const longestMessage = 2000;

const isTime = (value: unknown): value is string => typeof value === 'string' && !Number.isNaN(Date.parse(value));

/** Returns null when the announcement is invalid. If only `expected_end_at` is invalid, just this field becomes null. */
export const parseMaintenanceNotice = (raw: unknown): MaintenanceNotice | null => {
  const fields = fieldsOf(raw);
  const { revision, enabled, message, shutdown_at, server_time, expected_end_at } = fields;
  if (!Number.isSafeInteger(revision) || Number(revision) < 0 || typeof enabled !== 'boolean') return null;
  if (typeof message !== 'string' || [...message].length > longestMessage || !isTime(server_time)) return null;
  if (enabled ? !isTime(shutdown_at) : shutdown_at !== null) return null;
  const shutdownAt = isTime(shutdown_at) ? shutdown_at : null;
  const isEnd = isTime(expected_end_at) && (!shutdownAt || Date.parse(expected_end_at) > Date.parse(shutdownAt));
  return {
    revision: Number(revision),
    enabled,
    message,
    shutdown_at: shutdownAt,
    server_time,
    ...('expected_end_at' in fields && { expected_end_at: isEnd ? expected_end_at : null }),
  };
};
