/** Starts the program that speaks with the simulator, and starts it again whenever it ends. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { DiagnosticContext } from '../../rules/records/diagnosticEvents.ts';
import { type Clock, systemClock } from '../clock.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { type BackendAddress, deletePortFile, readPortFile, USUAL_PORT } from './backendPort.ts';
import { isPortHeldBy } from './portOwner.ts';
import { type BackendCommandLine, type BackendProcess, spawn } from './startBackendProcess.ts';

/** The pause before each restart, in order. From the fifth restart on, it is always the last one, even hours later. */
const RESTART_DELAYS_MS = [1000, 2000, 5000, 10_000, 30_000] as const;
/** How long to wait for the backend's port file, which comes late on a busy computer with a virus scanner. */
const writesPortWithinMs = 10_000;

interface SimBackendDeps {
  readonly exists: (path: string) => boolean;
  readonly spawn: (command: BackendCommandLine) => BackendProcess;
  readonly clock: Pick<Clock, 'after' | 'monotonicNow'>;
  readonly logger: Pick<Console, 'log' | 'warn' | 'error'>;
  readonly usualPort: number;
}

export const defaultDeps: SimBackendDeps = {
  exists: existsSync,
  spawn,
  clock: systemClock,
  logger: console,
  usualPort: USUAL_PORT,
};

export type BackendDiagnosticHook = (
  event: 'BACKEND_START_FAILED' | 'BACKEND_UNEXPECTED_EXIT',
  context?: DiagnosticContext<'BACKEND_UNEXPECTED_EXIT'>,
) => void;

export interface SimBackend {
  /** Returns where the backend listens, or null while that isn't known. Never returns a port that belongs to another user. */
  findPlace(): Promise<BackendAddress | null>;
  /** Ends the backend, and doesn't start it again. */
  stop(): void;
}

/** Returns null when the game was installed without its backend. */
export const startPackagedSimBackend = (
  resources: string,
  deps: SimBackendDeps,
  onDiagnostic: BackendDiagnosticHook,
): SimBackend | null => {
  const cwd = path.join(resources, 'backend');
  const executable = path.join(cwd, 'Wingloom.Backend.exe');
  if (deps.exists(executable)) return superviseSimBackend({ executable, cwd }, deps, onDiagnostic);
  onDiagnostic('BACKEND_START_FAILED');
  deps.logger.error(`[SimBackend] packaged backend is missing: ${executable}`);
  return null;
};

/**
 * Runs the simulated backend from the project's sources. The backend ends by itself when this process is gone. It sends its port
 * to this process directly, because a port file could name an old port, at which another user may listen by now.
 */
export const startDevelopmentSimBackend = (
  application: string,
  deps: SimBackendDeps,
  onDiagnostic: BackendDiagnosticHook,
): SimBackend | null => {
  const entry = path.join(application, 'simulatedFlight', 'main.ts');
  const command = { executable: process.execPath, args: [entry], cwd: application, hasChannel: true };
  if (deps.exists(entry)) return superviseSimBackend(command, deps, onDiagnostic);
  onDiagnostic('BACKEND_START_FAILED');
  deps.logger.error(`[SimBackend] backend project is missing: ${entry}`);
  return null;
};

export const superviseSimBackend = (
  command: BackendCommandLine,
  deps: SimBackendDeps,
  onDiagnostic: BackendDiagnosticHook,
): SimBackend => {
  const { logger, clock, usualPort } = deps;
  // The backend's current process. Late events from its earlier processes are ignored.
  let running: BackendProcess | null = null;
  let place: BackendAddress | null = null;
  let cancelRestart = (): void => undefined;
  let failureCount = 0;
  let startedAt = 0;

  const scheduleRestart = () => {
    const delay = RESTART_DELAYS_MS[failureCount] ?? 30_000;
    failureCount += 1;
    logger.warn(`[SimBackend] restarting in ${delay}ms`);
    cancelRestart = clock.after(delay, spawnOne);
  };

  const spawnOne = () => {
    try {
      if (!command.hasChannel) deletePortFile();
      startedAt = clock.monotonicNow();
      running = deps.spawn(command);
    } catch (error) {
      onDiagnostic('BACKEND_START_FAILED');
      logger.error('[SimBackend] failed to spawn:', error);
      scheduleRestart();
      return;
    }
    const child = running;
    child.once('message', (message) => {
      const { port, key } = fieldsOf(message);
      if (child === running) place = { port: Number(port), key: String(key) };
    });
    const end = (line: string) => {
      running = null;
      place = null;
      logger.log(line);
      scheduleRestart();
    };
    child.once('error', (error) => {
      if (child !== running) return;
      onDiagnostic('BACKEND_START_FAILED');
      logger.error('[SimBackend] failed to start:', error);
      end('[SimBackend] child error');
    });
    child.once('exit', (code, signal) => {
      if (child !== running) return;
      onDiagnostic('BACKEND_UNEXPECTED_EXIT', { ...(code !== null && { exit_code: code }), ...(signal !== null && { signal }) });
      end(`[SimBackend] exited code=${code} signal=${signal}`);
    });
  };

  spawnOne();
  return {
    findPlace: async () => {
      if (!running || command.hasChannel) return place;
      const port = readPortFile();
      if (port !== null) return { port };
      const isLate = clock.monotonicNow() - startedAt > writesPortWithinMs;
      return isLate && (await isPortHeldBy(running.pid ?? 0, usualPort)) ? { port: usualPort } : null;
    },
    stop: () => {
      cancelRestart();
      const child = running;
      running = null;
      if (!child || child.exitCode !== null || child.killed) return;
      try {
        child.kill();
      } catch (error) {
        logger.warn('[SimBackend] failed to stop:', error);
      }
    },
  };
};
