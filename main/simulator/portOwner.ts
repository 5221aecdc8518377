/** Tells whether the expected program listens at a port of this computer, since any user can listen at any port. */
import { execFile } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { getSystem32ProgramPath } from '../../desktop/system/getSystem32ProgramPath.ts';

/**
 * Whether only the process `pid` listens at the port. On Linux, any process of this user is accepted, because the system's list
 * of connections names only users.
 */
export const isPortHeldBy = async (pid: number, port: number): Promise<boolean> => {
  try {
    const owners = process.platform === 'win32' ? await readPortOwnersOnWindows(port) : await readPortOwnersOnLinux(port);
    const expected = process.getuid?.() ?? pid;
    return owners.length > 0 && owners.every((owner) => owner === expected);
  } catch {
    // If the owner can't be found out, another program may be listening, so the port isn't trusted.
    return false;
  }
};

const readPortOwnersOnLinux = async (port: number): Promise<readonly number[]> => {
  const tables = await Promise.all(['tcp', 'tcp6'].map((name) => readFile(`/proc/net/${name}`, 'utf8').catch(() => '')));
  return tables.flatMap((table) => findPortOwnersOnLinux(table, port));
};

const readPortOwnersOnWindows = async (port: number): Promise<readonly number[]> => {
  const { stdout } = await promisify(execFile)(getSystem32ProgramPath('netstat.exe'), ['-ano'], { windowsHide: true });
  return findPortOwnersOnWindows(stdout, port);
};

/** Returns the ids of the users whose programs listen at the port. `table` is the kernel's list of connections. */
export const findPortOwnersOnLinux = (table: string, port: number): readonly number[] =>
  table.split('\n').flatMap((line) => {
    const [, local = '', , state, , , , owner] = line.trim().split(/\s+/);
    return state === '0A' && Number.parseInt(local.split(':')[1] ?? '', 16) === port ? [Number(owner)] : [];
  });

/**
 * Returns the ids of the processes that listen at the port. `netstat` translates the word "LISTENING", so these processes are
 * recognised by the remote port 0.
 */
export const findPortOwnersOnWindows = (table: string, port: number): readonly number[] =>
  table.split('\n').flatMap((line) => {
    const [protocol, local = '', remote = '', ...others] = line.trim().split(/\s+/);
    const isListening = protocol === 'TCP' && remote.endsWith(':0') && local.endsWith(`:${port}`);
    return isListening ? [Number(others.at(-1))] : [];
  });
