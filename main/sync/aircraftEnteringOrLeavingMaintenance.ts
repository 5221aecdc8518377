/** Plans which aircraft enter the workshop and which leave it, as the server's maintenance sessions say. */
import type { MaintenanceReconcileAnswer, MaintenanceReconcilePlan } from '../../bridge/v1/fleet.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AircraftMaintenanceCalls } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';
import type { AircraftMaintenanceJobList } from '../mirror/aircraftMaintenanceJobList.ts';
import type { PendingQueue } from '../serverLink/pendingQueue.ts';
import type { SharedServices } from '../services/sharedServices.ts';

type Completion = AircraftMaintenanceCalls['POST /v1/maintenance/complete']['reply'];
type WorkshopAircraft = Pick<OwnedAircraftRow, 'id' | 'server_instance_id' | 'status'>;

export const planMaintenanceReconcile = (
  fleet: readonly WorkshopAircraft[],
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

interface MaintenanceReconcileServices
  extends Pick<AircraftMaintenanceJobList, 'latestMaintenanceSessions'>,
    Pick<SharedServices, 'save' | 'requestContext'> {
  readonly pendingQueue: Pick<PendingQueue, 'listForAccount'>;
}

/** Returns the function that makes the plan, which the page then carries out. */
export const createMaintenanceReconcilePlan = (services: MaintenanceReconcileServices) => {
  const readFleet = (): readonly WorkshopAircraft[] => {
    try {
      const select = 'SELECT id, server_instance_id, status FROM owned_aircraft';
      return services.save.getGameStateDb().prepare<[], WorkshopAircraft>(select).all();
    } catch (error) {
      console.error('[maintenance] fleet unreadable', error);
      return [];
    }
  };
  return (): MaintenanceReconcileAnswer => {
    const sessions = services.latestMaintenanceSessions();
    if (!sessions) return { ok: false, code: 'NO_SYNC' };
    const fleet = readFleet();
    const { accountId } = services.requestContext.capture();
    const completionReceipts = services.pendingQueue.listForAccount(accountId).flatMap(({ type, localResult }) => {
      if (type !== 'MAINTENANCE_COMPLETE' || !localResult) return [];
      const result = localResult.data as Completion;
      const localId = fleet.find(({ server_instance_id }) => server_instance_id === result.aircraft.instance_id)?.id;
      return localId === undefined ? [] : [{ localId, result }];
    });
    return { ok: true, plan: planMaintenanceReconcile(fleet, sessions), completionReceipts, sessions };
  };
};
