/** While the game server is being shut down it settles the flight itself: nothing may go on here meanwhile. */
import { create } from 'zustand';
import type { MaintenanceState } from '../../bridge/serverShutdown.ts';

const freezing: ReadonlySet<MaintenanceState['phase']> = new Set(['settling', 'complete', 'failed', 'closing', 'blocked']);

export const useServerMaintenanceFreeze = create<{ readonly isFrozen: boolean }>(() => ({ isFrozen: false }));

export const followShutdownFreeze = (): (() => void) => {
  let lastSequence = -1;
  let isActive = true;
  const receive = ({ sequence, notice, phase, cancelled }: MaintenanceState): void => {
    if (!isActive || sequence < lastSequence) return;
    lastSequence = sequence;
    const isOver = cancelled && phase === 'complete';
    useServerMaintenanceFreeze.setState({ isFrozen: notice !== null && freezing.has(phase) && !isOver });
  };
  const unsubscribe = window.appAPI.onMaintenanceState(receive);
  // Without an answer the next news bring the state.
  window.appAPI.getMaintenanceState().then(receive, () => undefined);
  return () => {
    isActive = false;
    unsubscribe();
    useServerMaintenanceFreeze.setState({ isFrozen: false });
  };
};
