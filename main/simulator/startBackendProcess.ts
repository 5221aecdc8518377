/** Starts the simulator backend as a hidden child process. */
import { execFileSync, type StdioOptions, spawn as spawnProcess } from 'node:child_process';
import { getSystem32ProgramPath } from '../../desktop/system/getSystem32ProgramPath.ts';

export interface BackendCommandLine {
  readonly executable: string;
  readonly args?: readonly string[];
  readonly cwd: string;
  /** Whether the program is a Node.js script that sends messages to this process. */
  readonly hasChannel?: boolean;
}

export interface BackendProcess {
  readonly pid?: number | undefined;
  /** Null while the process runs. */
  readonly exitCode: number | null;
  readonly killed: boolean;
  /** Calls the listener when the program couldn't be started. */
  once(event: 'error', listener: (error: Error) => void): unknown;
  once(event: 'message', listener: (message: unknown) => void): unknown;
  once(event: 'exit', listener: (code: number | null, signal: string | null) => void): unknown;
  kill(): boolean;
}

export const spawn = ({ executable, args = [], cwd, hasChannel }: BackendCommandLine): BackendProcess => {
  const stdio: StdioOptions = hasChannel ? ['ignore', 'ignore', 'ignore', 'ipc'] : 'ignore';
  const child = spawnProcess(executable, args, { cwd, windowsHide: true, stdio });
  // On Windows, `kill` ends only the child process itself. If the command has arguments, the child process runs a script, which
  // may have started other processes. `endTree` ends these, too.
  if (process.platform === 'win32' && args.length > 0) {
    const endOne = child.kill.bind(child);
    child.kill = () => (child.pid === undefined ? endOne() : endTree(child.pid));
  }
  return child;
};

const endTree = (pid: number): true => {
  execFileSync(getSystem32ProgramPath('taskkill.exe'), ['/PID', String(pid), '/T', '/F'], { windowsHide: true, stdio: 'ignore' });
  return true;
};
