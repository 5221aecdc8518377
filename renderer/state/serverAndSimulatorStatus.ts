/**
 * Tells the screens whether the server can be reached, whether the save agrees with it, and whether the simulator sends data.
 */
import { create } from 'zustand';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import { createOfMission } from './ofMission.ts';
import { isSimulatorPaused, type SimConnect } from './simConnectStore.ts';

interface ServerAvailabilityStore {
  readonly availability: ServerAvailability;
  setAvailability(availability: ServerAvailability): void;
}

export const useServerAvailabilityStore = create<ServerAvailabilityStore>()((set) => ({
  availability: { status: 'unknown', checkedAt: null, lastErrorCode: null },
  setAvailability: (availability) => set({ availability }),
}));

/** Whether the server can be reached. Also true while this isn't known yet, because the next action then finds out. */
export const useServerOnline = (): boolean => useServerAvailabilityStore(({ availability }) => availability.status !== 'offline');

interface PendingSettlementStore {
  /** The number of flights and check rides that the server hasn't settled yet. */
  readonly count: number;
  setCount(count: number): void;
}

export const usePendingSettlementStore = create<PendingSettlementStore>()((set) => ({
  count: 0,
  setCount: (count) => set({ count }),
}));

interface AuthorityStore {
  readonly status: AuthorityStatus;
  setStatus(status: AuthorityStatus): void;
}

export const useAuthorityStore = create<AuthorityStore>()((set) => ({
  status: { phase: 'OFFLINE', step: null, errorCode: null, syncedAt: null, retryable: false },
  setStatus: (status) => set({ status }),
}));

/** Calls `act` each time this phase begins. "OFFLINE" begins when the player signs out. */
export const callWhenAuthorityPhaseBegins = (phase: AuthorityStatus['phase'], act: () => void): (() => void) =>
  useAuthorityStore.subscribe(({ status }, before) => {
    if (status.phase === phase && before.status.phase !== phase) act();
  });

/** Whether the company can spend money. In the phase "OFFLINE" nobody is signed in, and the player plays without the server. */
export const economyEnabled = ({ phase }: Pick<AuthorityStatus, 'phase'>): boolean => phase === 'OFFLINE' || phase === 'READY';

export const useEconomyEnabled = (): boolean => useAuthorityStore(({ status }) => economyEnabled(status));

/** Whether an action that needs the server can begin now. */
export const isServerReady = (): boolean =>
  economyEnabled(useAuthorityStore.getState().status) && useServerAvailabilityStore.getState().availability.status !== 'offline';

export type SimulatorConnectionHealth = 'UNKNOWN' | 'BRIDGE_LOST' | 'SIM_LOST' | 'PAUSED' | 'DATA_STALE' | 'HEALTHY';

export const useFlightConnectionHealth = createOfMission<{ readonly status: SimulatorConnectionHealth }>(() => ({
  status: 'UNKNOWN',
}));

type SimulatorLink = Pick<SimConnect, 'simConnected' | 'bridgeConnected' | 'pauseEx1' | 'flightData'>;

export const flightConnectionHealth = (link: SimulatorLink, now: number = Date.now()): SimulatorConnectionHealth => {
  if (link.simConnected === null) return 'UNKNOWN';
  if (!link.bridgeConnected) return 'BRIDGE_LOST';
  if (!link.simConnected) return 'SIM_LOST';
  if (isSimulatorPaused(link)) return 'PAUSED';
  return isMissionTelemetryFresh(link.flightData, now) ? 'HEALTHY' : 'DATA_STALE';
};
