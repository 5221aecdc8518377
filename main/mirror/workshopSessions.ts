/** The company's maintenance on the server, as its last state and the answers since then tell it. */
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';

export type WorkshopSessions = ReturnType<typeof createWorkshopSessions>;

export const createWorkshopSessions = () => {
  let sessions: readonly ServerMaintenanceSession[] | null = null;
  return {
    /** Null before the first state. */
    latestMaintenanceSessions: () => sessions,
    setMaintenanceSessions: (all: readonly ServerMaintenanceSession[]): void => {
      sessions = all;
    },
    /** One has been begun, completed or called off. */
    noteMaintenanceSession: (changed: ServerMaintenanceSession): void => {
      sessions &&= [...sessions.filter(({ session_id }) => session_id !== changed.session_id), changed];
    },
  };
};
