/** Keeps the stores at what the main process says. Each function gives the one that ends it. */
import { endAll } from '../../endAll.ts';
import { applyMaintenanceSyncedEvent } from '../../hangar/maintenanceReconcile.ts';
import { applyMovementProjection } from '../../state/movementProjection.ts';
import { setOpenRequests } from '../../state/openRequests.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAuthorityStore, usePendingSettlementStore, useServerAvailabilityStore } from '../../state/statusStores.ts';
import { eachMinute } from '../../time/eachMinute.ts';
import { whileAnybodyTravels } from './travellers.ts';

const readOpenRequests = (): void => void window.v1API.pendingRequests().then(setOpenRequests, () => undefined);

/** For as long as the page lives. */
export const followMainProcess = (): (() => void) => {
  const { v1API } = window;
  const { setAvailability } = useServerAvailabilityStore.getState();
  const { setCount } = usePendingSettlementStore.getState();
  const subscriptions = [
    v1API.onAuthorityState(useAuthorityStore.getState().setStatus),
    v1API.onServerAvailability(setAvailability),
    v1API.onPendingSettlementCount(setCount),
    v1API.onPendingRequests(setOpenRequests),
    // Another account has other ones.
    useAuthorityStore.subscribe(({ status }, before) => status.phase !== before.status.phase && readOpenRequests()),
    v1API.onAircraftInstanceMap(usePlayerStore.getState().applyAircraftInstanceMap),
    v1API.onMovementProjection(applyMovementProjection),
    v1API.onMaintenanceSynced(applyMaintenanceSyncedEvent),
    // Its lessor has taken an aircraft back.
    v1API.onLeaseReturned(() => usePlayerStore.getState().reloadFromDb()),
  ];
  readOpenRequests();
  // What isn't answered now comes with the next news.
  v1API.getServerAvailability().then(setAvailability, () => undefined);
  v1API.getPendingSettlementCount().then(setCount, () => undefined);
  return endAll(subscriptions);
};

/** While nobody travels, the main process tells of every change itself. */
const REST_MS = 10 * 60_000;

/** While the game runs: some movements end by the clock, and nobody tells of them. */
export const followMovements = (): (() => void) => {
  let isActive = true;
  let isPending = false;
  /** By the monotonic clock: the other may be put right meanwhile. */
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
  const ends = [
    eachMinute(() => {
      if (performance.now() - askedAt >= REST_MS) void refresh();
    }),
    whileAnybodyTravels(refresh),
  ];
  return () => {
    isActive = false;
    for (const end of ends) end();
  };
};
