/** Brings the page's maintenance sessions in line with those of the server. */
import type { LateAnswerAboutMaintenance } from '../../bridge/v1/fleet.ts';
import { gameProgressStorage } from '../state/gameProgressStorage.ts';
import { applyMovementProjection, refreshMovementProjection } from '../state/movementProjection.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import {
  isInWorkshop,
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  toMaintenanceStorageKey,
  toStartedMaintenance,
  useMaintenanceStore,
} from './aircraftMaintenanceSessions.ts';
import { completeMaintenanceFromStoredEntry } from './maintenanceCompletion.ts';
import { receiveCancellationAnswer, receiveMaintenanceAnswer } from './maintenanceStart.ts';

/** Removes the maintenance session of an aircraft that is no longer in maintenance. */
const leaveWorkshop = (localId: number): void => {
  const aircraft = findAircraft(localId);
  if (aircraft && isInWorkshop(aircraft)) return;
  const session = readMaintenanceSession(localId);
  if (session) removeMaintenanceSession(localId, session.sessionId);
  // If the stored session can't be read, it is removed, too.
  else gameProgressStorage.removeItem(toMaintenanceStorageKey(localId));
};

/** Updates the maintenance sessions after the server has sent the state of the whole company. */
export const applyMaintenanceLoginReconcile = async (): Promise<void> => {
  const answer = await window.v1API.maintenanceReconcilePlan();
  if (!answer.ok) return;
  const { plan, sessions, completionReceipts } = answer;
  applyMovementProjection(await window.v1API.getMovementProjectionAsync());
  const awaitsPlayer = new Set(completionReceipts.map(({ localId }) => localId));
  for (const { localId, sessionId } of plan.shouldEnterMaintenance) {
    const session = sessions.find(({ session_id }) => session_id === sessionId);
    if (session) recordMaintenanceSession(toStartedMaintenance(localId, session));
  }
  for (const localId of plan.shouldLeaveMaintenance) {
    if (!awaitsPlayer.has(localId)) leaveWorkshop(localId);
  }
  for (const { localId, result } of completionReceipts) {
    recordMaintenanceSession(toStartedMaintenance(localId, result.session), { completionResult: result });
  }

  const active = new Set(sessions.flatMap((each) => (each.status === 'ACTIVE' ? each.aircraft_instance_id : [])));
  const inWork = usePlayerStore.getState().aircraft.filter(({ server_instance_id: id }) => id && active.has(id));
  const stays = new Set([...awaitsPlayer, ...inWork.map(({ id }) => id)]);
  for (const { localId, sessionId } of Object.values(useMaintenanceStore.getState().maintenanceSessions)) {
    if (!stays.has(localId)) removeMaintenanceSession(localId, sessionId);
  }
};

/** Applies the server's late answer to the start, the end or the cancellation of maintenance. */
export const applyMaintenanceSyncedEvent = (event: LateAnswerAboutMaintenance): void => {
  const { op, localId } = event;
  if (op === 'START') receiveMaintenanceAnswer(localId, event);
  else if (op === 'CANCEL') receiveCancellationAnswer(localId, event.sessionId, event.economy);
  else {
    refreshMovementProjection();
    const { result } = event;
    const session = recordMaintenanceSession(toStartedMaintenance(localId, result.session), { completionResult: result });
    if (session) void completeMaintenanceFromStoredEntry(localId);
  }
};
