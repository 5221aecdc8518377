/** An announced shutdown of the game server: what it keeps from being written, and what the window learns of it. */
import type { Handlers } from '../../bridge/objects.ts';
import type { MaintenanceState } from '../../bridge/serverShutdown.ts';
import type { Ground } from '../ground/ground.ts';
import { createMaintenanceController, type MaintenanceControllerServices } from './shutdownController.ts';

/** What a shutdown holds on to until the program ends. */
interface ShutdownHold {
  /** While the page saves its mission for the settlement, it may write. */
  isCheckpointPending: boolean;
  /** Scope of the account whose flight is being settled, or has been. */
  account: string | null;
  /** Offer token of the mission that has been settled. */
  retiredToken: string | null;
}

interface ServerShutdownServices
  extends Pick<MaintenanceControllerServices, 'clock' | 'settle'>,
    Pick<Ground, 'requestContext' | 'pushToWindow'> {
  /** Ends the program in order. */
  readonly quit: () => void;
}

export type ServerShutdown = ReturnType<typeof createServerShutdown>;

const freezing: readonly MaintenanceState['phase'][] = ['settling', 'complete', 'failed', 'closing'];

export const createServerShutdown = ({ clock, requestContext, pushToWindow, quit, settle }: ServerShutdownServices) => {
  const hold: ShutdownHold = { isCheckpointPending: false, account: null, retiredToken: null };
  const isHeld = (): boolean => hold.account !== null && hold.account === requestContext.current().accountId;
  /** Nobody sees what another account has earned. */
  const view = (state: MaintenanceState): MaintenanceState => (isHeld() ? state : { ...state, result: null });

  const controller = createMaintenanceController({
    clock,
    changed: (state) => pushToWindow('app:maintenance-state', view(state)),
    // A timer leads here on nobody's behalf: from now on it is all for whoever is signed in.
    settle: (...call) => requestContext.run(() => settle(...call), requestContext.current()),
    requestQuit: quit,
  });

  return {
    hold,
    controller,
    onMaintenance: (notice: unknown): void => void controller.receive(notice),
    maintenanceRetiredToken: () => hold.retiredToken,
    maintenanceWritesFrozen: (): boolean => {
      const { notice, phase, cancelled } = controller.getState();
      if (hold.isCheckpointPending || (cancelled && phase === 'complete')) return false;
      return notice !== null && freezing.includes(phase) && isHeld();
    },
    handlers: {
      'app:maintenance-state': () => view(controller.getState()),
      'app:maintenance-retry': controller.retry,
    } satisfies Partial<Handlers>,
  };
};
