/** A file that `scriptThatInstallsUpdate` leaves in its working folder when it couldn't move the program's folder. */
export const folderInUseMarkerFile = 'folder-held';

/**
 * Puts the new version in place after the program has ended. The script can't import the program's files, because their folder
 * moves. Its arguments: the id of the process to wait for, the program's folder, the folder of the new version, and the command
 * that starts the program.
 */
export const scriptThatInstallsUpdate = `
import { spawn } from 'node:child_process';
import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { sep } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

const [pid, application, next, program, ...args] = process.argv.slice(1);
const previous = application + '.previous';

const isRunning = () => {
  try {
    process.kill(Number(pid), 0);
    return true;
  } catch {
    return false;
  }
};
const move = (from, to) => {
  try {
    renameSync(from, to);
  } catch {
    // Another program still uses a file in the folder. The next round tries again.
  }
};

while (isRunning()) await wait(100);
let left = 50;
// The last update has left its old version there. Until that is deleted, the program's folder can't be moved.
for (; left > 0 && existsSync(previous); left -= 1) {
  try {
    rmSync(previous, { recursive: true, force: true });
  } catch {
    // Another program still uses a file in the folder.
    await wait(200);
  }
}
for (; left > 0 && existsSync(next); left -= 1) {
  if (existsSync(application)) move(application, previous);
  if (!existsSync(application)) move(next, application);
  // The old version must be in its usual place during the pause, because the computer might be switched off.
  if (!existsSync(application)) move(previous, application);
  if (existsSync(next)) await wait(200);
}
for (left = 50; left > 0 && !existsSync(application); left -= 1) {
  move(previous, application);
  if (!existsSync(application)) await wait(200);
}
try {
  if (existsSync(next)) writeFileSync('${folderInUseMarkerFile}', '');
} catch {
  // Even if the failure can't be noted, the old version must start.
}
// If the folder couldn't be moved back, the program is started from where it is.
const home = existsSync(application) ? application : previous;
const locate = (text) => (text?.startsWith(application + sep) ? home + text.slice(application.length) : text);
// If the program's own folder was its working folder, no later update could move that folder.
if (program) spawn(locate(program), args.map(locate), { cwd: homedir(), detached: true, stdio: 'ignore' }).unref();
// The player's shortcut leads to the usual place. The new version is moved there as soon as that is possible.
while (!existsSync(application) && existsSync(next)) {
  move(next, application);
  await wait(1000);
}
`;
