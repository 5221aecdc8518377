/**
 * Keeps the page's stores up to date with the main process. Each function here returns another function, which stops the updates.
 */
import { combineCleanups } from '../../combineCleanups.ts';
import { applyMaintenanceSyncedEvent } from '../../hangar/reconcileMaintenanceWithServer.ts';
import { applyMovementProjection } from '../../state/movementProjection.ts';
import { setOpenRequests } from '../../state/openRequests.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import {
  useAuthorityStore,
  usePendingSettlementStore,
  useServerAvailabilityStore,
} from '../../state/serverAndSimulatorStatus.ts';
import { callEachMinute } from '../../time/callEachMinute.ts';
import { callWhileAnybodyTravels } from './callWhileAnybodyTravels.ts';

const readOpenRequests = (): void => void window.v1API.pendingRequests().then(setOpenRequests, () => undefined);

/** Copies each report from the main process into the page's stores. To be kept running for as long as the page is open. */
export const followMainProcess = (): (() => void) => {
  const { v1API } = window;
  const { setAvailability } = useServerAvailabilityStore.getState();
  const { setCount } = usePendingSettlementStore.getState();
  const subscriptions = [
    v1API.onAuthorityState(useAuthorityStore.getState().setStatus),
    v1API.onServerAvailability(setAvailability),
    v1API.onPendingSettlementCount(setCount),
    v1API.onPendingRequests(setOpenRequests),
    // A new phase of the authority can mean that another account has signed in, so the open requests are read again.
    useAuthorityStore.subscribe(({ status }, before) => status.phase !== before.status.phase && readOpenRequests()),
    v1API.onAircraftInstanceMap(usePlayerStore.getState().applyAircraftInstanceMap),
    v1API.onMovementProjection(applyMovementProjection),
    v1API.onMaintenanceSynced(applyMaintenanceSyncedEvent),
    // Called when a lessor has taken back an aircraft, which is then gone from the save.
    v1API.onLeaseReturned(() => usePlayerStore.getState().reloadFromDb()),
  ];
  readOpenRequests();
  // If one of these two calls fails, its store is filled by the main process's next report.
  v1API.getServerAvailability().then(setAvailability, () => undefined);
  v1API.getPendingSettlementCount().then(setCount, () => undefined);
  return combineCleanups(subscriptions);
};

/** How often the movements are requested while nobody travels. Most changes are reported by the main process anyway. */
const REST_MS = 10 * 60_000;

/** Requests the movements regularly, in case they have changed in the save without a report from the main process. */
export const followMovements = (): (() => void) => {
  let isActive = true;
  let isPending = false;
  /** When the movements were last requested, by `performance.now()`, which doesn't jump when the system time is corrected. */
  let askedAt = 0;
  const refresh = async () => {
    if (isPending) return;
    isPending = true;
    askedAt = performance.now();
    try {
      const projection = await window.v1API.getMovementProjectionAsync();
      if (isActive) applyMovementProjection(projection);
    } catch (error) {
      if (isActive) console.error('[movement projection] periodic refresh failed:', error);
    }
    isPending = false;
  };
  void refresh();
  return combineCleanups([
    () => {
      isActive = false;
    },
    callEachMinute(() => {
      if (performance.now() - askedAt >= REST_MS) void refresh();
    }),
    callWhileAnybodyTravels(refresh),
  ]);
};
