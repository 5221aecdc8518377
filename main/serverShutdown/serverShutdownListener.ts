/**
 * Handles an announced shutdown of the game server: says whether the player's mission can still be changed, and keeps the page
 * informed.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { MaintenanceState } from '../../bridge/serverShutdownAndFlightPay.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createMaintenanceController, type ServerShutdownReactionServices } from './reactionToServerShutdown.ts';

/** What the program remembers about the flight that is paid early because of a shutdown. It is kept in memory only. */
interface ShutdownHold {
  /** True while the page saves its mission, so that the flight can be paid. Until the mission is saved, it can still change. */
  isCheckpointPending: boolean;
  /** The account whose flight is being settled or has been settled, such as "account:7". */
  account: string | null;
  /** The offer token of the mission that has been settled. */
  retiredToken: string | null;
}

interface ServerShutdownServices
  extends Pick<ServerShutdownReactionServices, 'clock' | 'settle'>,
    Pick<SharedServices, 'requestContext' | 'pushToWindow'> {
  /** Ends the program in the usual way, with all its last steps. */
  readonly quit: () => void;
}

export type ServerShutdownListener = ReturnType<typeof createServerShutdownListener>;

const freezing: readonly MaintenanceState['phase'][] = ['settling', 'complete', 'failed', 'closing'];

export const createServerShutdownListener = ({ clock, requestContext, pushToWindow, quit, settle }: ServerShutdownServices) => {
  const hold: ShutdownHold = { isCheckpointPending: false, account: null, retiredToken: null };
  const isHeld = (): boolean => hold.account !== null && hold.account === requestContext.current().accountId;
  /** Leaves out the result when another account is signed in, so that nobody sees what others have earned. */
  const view = (state: MaintenanceState): MaintenanceState => (isHeld() ? state : { ...state, result: null });

  const controller = createMaintenanceController({
    clock,
    changed: (state) => pushToWindow('app:maintenance-state', view(state)),
    // The flight is settled for the account that is signed in now, even if the timer that calls `settle` was started for an
    // earlier account.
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
    } satisfies Partial<PageCallHandlers>,
  };
};
