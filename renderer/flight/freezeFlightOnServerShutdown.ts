/** Freezes the flight's progress while the game server shuts down, because the server then settles the flight itself. */
import { create } from 'zustand';
import type { MaintenanceState } from '../../bridge/serverShutdownAndFlightPay.ts';
import { followShutdown } from '../state/serverShutdown.ts';

const freezing: ReadonlySet<MaintenanceState['phase']> = new Set(['settling', 'complete', 'failed', 'closing', 'blocked']);

export const useServerMaintenanceFreeze = create<{ readonly isFrozen: boolean }>(() => ({ isFrozen: false }));

export const freezeFlightOnServerShutdown = (): (() => void) => {
  const stop = followShutdown(({ notice, phase, cancelled }) => {
    const isOver = cancelled && phase === 'complete';
    useServerMaintenanceFreeze.setState({ isFrozen: notice !== null && freezing.has(phase) && !isOver });
  });
  return () => {
    stop();
    useServerMaintenanceFreeze.setState({ isFrozen: false });
  };
};
