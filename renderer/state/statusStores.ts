/** What many screens ask before they offer an action: is the server there, and does the save agree with it? */
import { create } from 'zustand';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import { createOfMission } from './ofMission.ts';
import { isPaused, type SimConnect } from './simConnectStore.ts';

interface ServerAvailabilityStore {
  readonly availability: ServerAvailability;
  setAvailability(availability: ServerAvailability): void;
}

export const useServerAvailabilityStore = create<ServerAvailabilityStore>()((set) => ({
  availability: { status: 'unknown', checkedAt: null, lastErrorCode: null },
  setAvailability: (availability) => set({ availability }),
}));

/** While nobody knows, the next action finds out. */
export const useServerOnline = (): boolean => useServerAvailabilityStore(({ availability }) => availability.status !== 'offline');

interface PendingSettlementStore {
  /** Flights and check rides that the server has not paid yet. */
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
export const whenPhaseIs = (phase: AuthorityStatus['phase'], act: () => void): (() => void) =>
  useAuthorityStore.subscribe(({ status }, before) => {
    if (status.phase === phase && before.status.phase !== phase) act();
  });

/** Who isn't signed in plays on his own save. */
export const economyEnabled = ({ phase }: Pick<AuthorityStatus, 'phase'>): boolean => phase === 'OFFLINE' || phase === 'READY';

export const useEconomyEnabled = (): boolean => useAuthorityStore(({ status }) => economyEnabled(status));

/** When something begins that only the server can do. */
export const isServerReady = (): boolean =>
  economyEnabled(useAuthorityStore.getState().status) && useServerAvailabilityStore.getState().availability.status !== 'offline';

export type FlightConnection = 'UNKNOWN' | 'BRIDGE_LOST' | 'SIM_LOST' | 'PAUSED' | 'DATA_STALE' | 'HEALTHY';

export const useFlightConnectionHealth = createOfMission<{ readonly status: FlightConnection }>(() => ({ status: 'UNKNOWN' }));

type SimulatorLink = Pick<SimConnect, 'simConnected' | 'bridgeConnected' | 'pauseEx1' | 'flightData'>;

export const flightConnectionHealth = (link: SimulatorLink, now: number = Date.now()): FlightConnection => {
  if (link.simConnected === null) return 'UNKNOWN';
  if (!link.bridgeConnected) return 'BRIDGE_LOST';
  if (!link.simConnected) return 'SIM_LOST';
  if (isPaused(link)) return 'PAUSED';
  return isMissionTelemetryFresh(link.flightData, now) ? 'HEALTHY' : 'DATA_STALE';
};
