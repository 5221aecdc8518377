/**
 * Announces that the server will shut down. Clients stay frozen until a notice with a higher revision says that the shutdown is
 * over.
 */
import type { ServerMaintenanceNotice } from '../rules/records/server/serverReply.ts';
import type { ServerStateAndServices } from './endpointDefinition.ts';

const MINUTE_MS = 60_000;

/** Clients work out the time left from `shutdown_at` and `server_time`, so `server_time` must be the current time. */
export const currentNotice = ({ world, time }: ServerStateAndServices): { readonly maintenance?: ServerMaintenanceNotice } =>
  world.maintenance ? { maintenance: { ...world.maintenance, server_time: time } } : {};

const publish = (context: ServerStateAndServices, notice: Omit<ServerMaintenanceNotice, 'revision' | 'server_time'>): void => {
  context.world.maintenance = { ...notice, revision: (context.world.maintenance?.revision ?? 0) + 1, server_time: context.time };
  context.announce('server_maintenance_updated', context.world.maintenance);
};

interface Shutdown {
  /**
   * The minutes until the shutdown. Clients enter the phase `announcing` 30 minutes before it, and `settling` 5 minutes before
   * it. So 31 and 6 show these changes after a minute. With 0, clients are `blocked` at once.
   */
  readonly in_minutes?: number;
  readonly message?: string;
  readonly downtime_minutes?: number;
}

export const announceShutdown = (
  context: ServerStateAndServices,
  { in_minutes = 31, message = '', downtime_minutes = 10 }: Shutdown,
): void => {
  const shutdownAt = context.now + in_minutes * MINUTE_MS;
  publish(context, {
    enabled: true,
    message,
    shutdown_at: new Date(shutdownAt).toISOString(),
    expected_end_at: new Date(shutdownAt + downtime_minutes * MINUTE_MS).toISOString(),
  });
};

export const withdrawShutdown = (context: ServerStateAndServices): void => {
  const { maintenance, withdrawnShutdowns } = context.world;
  if (!maintenance?.enabled) return;
  if (!isServerDown(context)) withdrawnShutdowns.push(maintenance.revision);
  publish(context, { enabled: false, message: '', shutdown_at: null, expected_end_at: null });
};

/**
 * Whether the shutdown with this revision was announced, and wasn't called off before it began. Earlier shutdowns count, too,
 * because a client can ask for a flight's pay long after the shutdown that ended the flight.
 */
export const isShutdownAnnounced = ({ world }: ServerStateAndServices, revision: number): boolean =>
  revision <= (world.maintenance?.revision ?? 0) && !world.withdrawnShutdowns.includes(revision);

const hasPassed = (time: string | null | undefined, now: number): boolean => Boolean(time) && Date.parse(time ?? '') <= now;

export const isServerDown = ({ world, now }: ServerStateAndServices): boolean =>
  Boolean(world.maintenance?.enabled) && hasPassed(world.maintenance?.shutdown_at, now);

export const endShutdownAtPlannedTime = (context: ServerStateAndServices): void => {
  if (hasPassed(context.world.maintenance?.expected_end_at, context.now)) withdrawShutdown(context);
};
