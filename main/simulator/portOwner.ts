/** Tells whether the program at a port of this computer is the one that it should be: any user can listen at any port. */
import { execFile } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { windowsProgram } from '../../desktop/system/windowsProgram.ts';

/** True when somebody listens there, and nobody but this process or, where the system tells only that, its user. */
export const isHeldBy = async (pid: number, port: number): Promise<boolean> => {
  try {
    const owners = process.platform === 'win32' ? await readWindowsOwners(port) : await readLinuxOwners(port);
    const expected = process.getuid?.() ?? pid;
    return owners.length > 0 && owners.every((owner) => owner === expected);
  } catch {
    // Not to be found out: then it counts as somebody else.
    return false;
  }
};

const readLinuxOwners = async (port: number): Promise<readonly number[]> => {
  const tables = await Promise.all(['tcp', 'tcp6'].map((name) => readFile(`/proc/net/${name}`, 'utf8').catch(() => '')));
  return tables.flatMap((table) => findLinuxOwners(table, port));
};

const readWindowsOwners = async (port: number): Promise<readonly number[]> => {
  const { stdout } = await promisify(execFile)(windowsProgram('netstat.exe'), ['-ano'], { windowsHide: true });
  return findWindowsOwners(stdout, port);
};

/** The ids of the users who listen at the port, from the kernel's table of connections. */
export const findLinuxOwners = (table: string, port: number): readonly number[] =>
  table.split('\n').flatMap((line) => {
    const [, local = '', , state, , , , owner] = line.trim().split(/\s+/);
    return state === '0A' && Number.parseInt(local.split(':')[1] ?? '', 16) === port ? [Number(owner)] : [];
  });

/** The ids of the processes that listen at the port. The word for that differs by language: it is seen at the empty other end. */
export const findWindowsOwners = (table: string, port: number): readonly number[] =>
  table.split('\n').flatMap((line) => {
    const [protocol, local = '', remote = '', ...others] = line.trim().split(/\s+/);
    const isListening = protocol === 'TCP' && remote.endsWith(':0') && local.endsWith(`:${port}`);
    return isListening ? [Number(others.at(-1))] : [];
  });
