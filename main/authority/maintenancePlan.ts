/** Which aircraft belong into the workshop, and which out of it. */
import type { MaintenanceReconcilePlan } from '../../bridge/v1/fleet.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';

export const planMaintenanceReconcile = (
  fleet: readonly Pick<OwnedAircraftRow, 'id' | 'server_instance_id' | 'status'>[],
  sessions: readonly ServerMaintenanceSession[],
): MaintenanceReconcilePlan => {
  const active = sessions.filter(({ status }) => status === 'ACTIVE');
  const sessionOf = new Map<string | null, string>(active.map((one) => [one.aircraft_instance_id, one.session_id]));
  return {
    shouldEnterMaintenance: fleet.flatMap(({ id, server_instance_id }) => {
      const sessionId = sessionOf.get(server_instance_id);
      return sessionId ? [{ localId: id, sessionId }] : [];
    }),
    shouldLeaveMaintenance: fleet.flatMap(({ id, server_instance_id, status }) =>
      status === '정비중' && !sessionOf.has(server_instance_id) ? [id] : [],
    ),
    completable: active.filter(({ due }) => due).map(({ session_id }) => session_id),
  };
};
