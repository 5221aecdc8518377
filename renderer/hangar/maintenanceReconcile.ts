/** Brings the kept maintenance sessions in line with what the main process says of the server's workshop. */
import type { SyncedMaintenance } from '../../bridge/v1/fleet.ts';
import { gameProgressStorage } from '../state/gameProgressStorage.ts';
import { applyMovementProjection, refreshMovementProjection } from '../state/movementProjection.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { completeMaintenanceFromStoredEntry } from './maintenanceCompletion.ts';
import {
  isInWorkshop,
  maintenanceKey,
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  startedMaintenance,
  useMaintenanceStore,
} from './maintenanceSessions.ts';
import { receiveCancelledMaintenance, receiveMaintenance } from './maintenanceStart.ts';

/** When it has really done so. */
const leaveWorkshop = (localId: number): void => {
  const aircraft = findAircraft(localId);
  if (aircraft && isInWorkshop(aircraft)) return;
  const session = readMaintenanceSession(localId);
  if (session) removeMaintenanceSession(localId, session.sessionId);
  // What is stored there can't be read.
  else gameProgressStorage.removeItem(maintenanceKey(localId));
};

/** After a state of the whole company has come from the server. */
export const applyMaintenanceLoginReconcile = async (): Promise<void> => {
  const answer = await window.v1API.maintenanceReconcilePlan();
  if (!answer.ok) return;
  const { plan, sessions, completionReceipts } = answer;
  applyMovementProjection(await window.v1API.getMovementProjectionAsync());
  const awaitsPlayer = new Set(completionReceipts.map(({ localId }) => localId));
  for (const { localId, sessionId } of plan.shouldEnterMaintenance) {
    const session = sessions.find(({ session_id }) => session_id === sessionId);
    if (session) recordMaintenanceSession(startedMaintenance(localId, session));
  }
  for (const localId of plan.shouldLeaveMaintenance) {
    if (!awaitsPlayer.has(localId)) leaveWorkshop(localId);
  }
  for (const { localId, result } of completionReceipts) {
    recordMaintenanceSession(startedMaintenance(localId, result.session), { completionResult: result });
  }

  const active = new Set(sessions.flatMap((each) => (each.status === 'ACTIVE' ? each.aircraft_instance_id : [])));
  const inWork = usePlayerStore.getState().aircraft.filter(({ server_instance_id: id }) => id && active.has(id));
  const stays = new Set([...awaitsPlayer, ...inWork.map(({ id }) => id)]);
  for (const { localId, sessionId } of Object.values(useMaintenanceStore.getState().maintenanceSessions)) {
    if (!stays.has(localId)) removeMaintenanceSession(localId, sessionId);
  }
};

/** An operation of the workshop that had to wait for the server. */
export const applyMaintenanceSyncedEvent = (event: SyncedMaintenance): void => {
  const { op, localId } = event;
  if (op === 'START') receiveMaintenance(localId, event);
  else if (op === 'CANCEL') receiveCancelledMaintenance(localId, event.sessionId, event.economy);
  else {
    refreshMovementProjection();
    const { result } = event;
    const session = recordMaintenanceSession(startedMaintenance(localId, result.session), { completionResult: result });
    if (session) void completeMaintenanceFromStoredEntry(localId);
  }
};
