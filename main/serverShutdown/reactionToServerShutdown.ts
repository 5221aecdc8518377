/**
 * Leads the program through an announced shutdown of the game server: tells the player, has the flight settled while the server
 * still answers, and ends the program. The system time of this computer isn't used, because it might be wrong.
 */
import type {
  MaintenanceNotice,
  MaintenanceSettlementResult,
  MaintenanceState,
  ShutdownPhase,
} from '../../bridge/serverShutdownAndFlightPay.ts';
import { errorText } from '../errorText.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { parseMaintenanceNotice } from './shutdownNotice.ts';

const ANNOUNCED_MS = 30 * 60_000;
const SETTLED_MS = 5 * 60_000;
const CLOSED_AFTER_MS = 5000;
/** The longest delay that a timer can have. A timer with a longer delay would fire at once. */
const longestTimerMs = 2 ** 31 - 1;

export interface ServerShutdownReactionServices extends Pick<SharedServices, 'clock'> {
  /** Called with every new state. */
  readonly changed: (state: MaintenanceState) => void;
  /**
   * Settles the player's flight, or rejects with a code. `afterDeadline` tells whether the time of the shutdown had already
   * passed at the first attempt.
   */
  readonly settle: (notice: MaintenanceNotice, afterDeadline: boolean) => Promise<MaintenanceSettlementResult>;
  readonly requestQuit: () => void;
}

interface MaintenanceController {
  getState(): MaintenanceState;
  /** Returns false when the notice is invalid, known or outdated. */
  receive(notice: unknown): boolean;
  /** Tries the settlement again if it has failed. Otherwise does nothing. */
  retry(): Promise<void>;
  /** To be called when the settlement of an earlier shutdown has been answered. */
  reportRecovery(result: MaintenanceSettlementResult): void;
  dispose(): void;
}

/** An announced shutdown. A new announcement replaces the whole object. */
interface Cycle {
  notice: MaintenanceNotice | null;
  /** When the shutdown begins, in milliseconds on the monotonic clock. */
  readonly deadline: number;
  beganBeforeDeadline?: boolean;
}

export const createMaintenanceController = (services: ServerShutdownReactionServices): MaintenanceController => {
  const { clock } = services;
  let cycle: Cycle = { notice: null, deadline: 0 };
  let latestRevision = -1;
  let sequence = 0;
  let phase: ShutdownPhase = 'scheduled';
  let result: MaintenanceSettlementResult | null = null;
  let error: string | null = null;
  let cancelled = false;
  let disposed = false;
  let running: Promise<void> | null = null;
  let stopTimer = (): void => undefined;

  const getState = (): MaintenanceState => ({
    sequence,
    phase,
    result,
    error,
    cancelled,
    notice: cycle.notice,
    remainingMs: cycle.notice ? Math.max(0, cycle.deadline - clock.monotonicNow()) : 0,
    closing: phase === 'closing',
  });
  const report = (): void => {
    sequence += 1;
    try {
      services.changed(getState());
    } catch (failure) {
      // If `changed` fails, nothing is lost: the next time, it gets the whole state again.
      console.warn('[server-maintenance] state not passed on:', errorText(failure));
    }
  };
  const enter = (entered: ShutdownPhase): void => {
    phase = entered;
    report();
  };
  const isOver = (own: Cycle): boolean => disposed || phase === 'closing' || own !== cycle || own.notice === null;

  const arm = (): void => {
    const own = cycle;
    if (isOver(own) || (phase !== 'scheduled' && phase !== 'announcing')) return;
    stopTimer();
    const due = own.deadline - (phase === 'scheduled' ? ANNOUNCED_MS : SETTLED_MS);
    stopTimer = clock.after(Math.min(longestTimerMs, Math.max(0, due - clock.monotonicNow())), () => {
      if (isOver(own)) return;
      if (clock.monotonicNow() < due) arm();
      else if (phase === 'scheduled') {
        enter('announcing');
        arm();
      } else void begin();
    });
  };

  const begin = (): Promise<void> => {
    const own = cycle;
    if (running || isOver(own)) return running ?? Promise.resolve();
    own.beganBeforeDeadline ??= clock.monotonicNow() < own.deadline;
    error = null;
    stopTimer();
    enter('settling');
    running = attempt(own, !own.beganBeforeDeadline).finally(() => {
      running = null;
      // If a new announcement has come during this attempt, its timer starts now.
      arm();
    });
    return running;
  };

  const attempt = async (own: Cycle, afterDeadline: boolean): Promise<void> => {
    const { notice } = own;
    if (!notice) return;
    try {
      const settled = await services.settle(notice, afterDeadline);
      if (!isOver(own)) end(own, settled);
      // Even if a newer announcement has replaced this one, the page must not go on with a flight that is no longer in the save.
      else if (settled.kind === 'mission' || settled.kind === 'checkride') reportRecovery(settled);
    } catch (failure) {
      if (isOver(own)) return;
      error = errorText(failure) || 'SETTLEMENT_FAILED';
      enter('failed');
    }
  };

  const end = (own: Cycle, settled: MaintenanceSettlementResult): void => {
    result = settled;
    if (settled.kind === 'closed') {
      enter('blocked');
      return;
    }
    if (settled.kind === 'cancelled') own.notice = null;
    enter('complete');
    if (cancelled || isOver(own)) return;
    stopTimer = clock.after(CLOSED_AFTER_MS, () => {
      if (isOver(own)) return;
      enter('closing');
      services.requestQuit();
    });
  };

  const reportRecovery = (recovered: MaintenanceSettlementResult): void => {
    if (disposed || phase === 'closing') return;
    result = recovered;
    error = null;
    enter(cycle.notice ? phase : 'complete');
  };

  const withdraw = (): void => {
    cancelled = true;
    stopTimer();
    if (phase === 'complete') cycle.notice = null;
    report();
    // If the settlement failed only because its answer got lost, the server may have booked it. So it is sent again, even though
    // the shutdown has been called off.
    if (phase === 'failed') void begin();
  };

  return {
    getState,
    receive: (raw) => {
      if (disposed || phase === 'closing') return false;
      const notice = parseMaintenanceNotice(raw);
      if (!notice || notice.revision <= latestRevision) return false;
      latestRevision = notice.revision;
      if (!notice.enabled && (phase === 'settling' || phase === 'failed' || phase === 'complete')) {
        withdraw();
        return true;
      }
      const leftMs = notice.shutdown_at ? Date.parse(notice.shutdown_at) - Date.parse(notice.server_time) : 0;
      stopTimer();
      cycle = { notice: notice.enabled ? notice : null, deadline: clock.monotonicNow() + Math.max(0, leftMs) };
      cancelled = false;
      result = null;
      error = null;
      enter(notice.enabled && leftMs <= 0 ? 'blocked' : 'scheduled');
      arm();
      return true;
    },
    retry: async () => {
      if (phase === 'failed') await begin();
    },
    reportRecovery,
    dispose: () => {
      disposed = true;
      stopTimer();
    },
  };
};
