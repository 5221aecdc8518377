/** Starts the program that speaks with the simulator, and starts it again whenever it ends. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { DiagnosticContext } from '../../rules/records/diagnosticEvents.ts';
import { type Clock, systemClock } from '../clock.ts';
import { fieldsOf } from '../untypedFields.ts';
import type { BackendPlace } from './backendPort.ts';
import { type BackendCommand, type ChildHandle, spawn } from './backendProcess.ts';

/** The last one holds for every later restart too, however long the backend has run in between. */
const RESTART_DELAYS_MS = [1000, 2000, 5000, 10_000, 30_000] as const;

interface SimBackendDeps {
  readonly exists: (path: string) => boolean;
  readonly spawn: (command: BackendCommand) => ChildHandle;
  readonly after: Clock['after'];
  readonly logger: Pick<Console, 'log' | 'warn' | 'error'>;
}

export const defaultDeps: SimBackendDeps = { exists: existsSync, spawn, after: systemClock.after, logger: console };

export type BackendDiagnosticHook = (
  event: 'BACKEND_START_FAILED' | 'BACKEND_UNEXPECTED_EXIT',
  context?: DiagnosticContext<'BACKEND_UNEXPECTED_EXIT'>,
) => void;

export interface SimBackend {
  /** Null while it listens nowhere. Undefined: this one writes its port into a file. */
  readonly place: BackendPlace | null | undefined;
  /** For good. */
  stop(): void;
}

/** Gives null when the program was installed without its backend. */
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
 * Runs the project's own backend from its sources. It ends by itself when this process is gone, and tells this process
 * alone where it listens: in its place another user could listen at any port that it once had.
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
  command: BackendCommand,
  deps: SimBackendDeps,
  onDiagnostic: BackendDiagnosticHook,
): SimBackend => {
  const { logger } = deps;
  // A child that is not this one has ended or was stopped: what it still reports is old.
  let running: ChildHandle | null = null;
  let place: BackendPlace | null = null;
  let cancelRestart = (): void => undefined;
  let failureCount = 0;

  const scheduleRestart = () => {
    const delay = RESTART_DELAYS_MS[failureCount] ?? 30_000;
    failureCount += 1;
    logger.warn(`[SimBackend] restarting in ${delay}ms`);
    cancelRestart = deps.after(delay, spawnOne);
  };

  const spawnOne = () => {
    try {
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
    get place() {
      return command.hasChannel ? place : undefined;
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
