/** Holds the company's maintenance sessions: those in the server's last full state, updated by each answer since. */
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';

export type AircraftMaintenanceJobList = ReturnType<typeof createAircraftMaintenanceJobList>;

export const createAircraftMaintenanceJobList = () => {
  let sessions: readonly ServerMaintenanceSession[] | null = null;
  return {
    /** Returns null until the server's first full state has arrived. */
    latestMaintenanceSessions: () => sessions,
    setMaintenanceSessions: (all: readonly ServerMaintenanceSession[]): void => {
      sessions = all;
    },
    /** To be called when a session has been started, completed or cancelled. */
    noteMaintenanceSession: (changed: ServerMaintenanceSession): void => {
      sessions &&= [...sessions.filter(({ session_id }) => session_id !== changed.session_id), changed];
    },
  };
};
