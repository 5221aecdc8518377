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
    // Somebody still holds a file. The next round tries again.
  }
};

while (isRunning()) await wait(100);
try {
  rmSync(previous, { recursive: true, force: true });
} catch {
  // Then the program stays as it is.
}
for (let left = 50; left > 0 && existsSync(next); left -= 1) {
  if (existsSync(application)) move(application, previous);
  if (!existsSync(application)) move(next, application);
  // Whoever switches off meanwhile finds the old version in its place.
  if (!existsSync(application)) move(previous, application);
  if (existsSync(next)) await wait(200);
}
for (let left = 50; left > 0 && !existsSync(application); left -= 1) {
  move(previous, application);
  if (!existsSync(application)) await wait(200);
}
try {
  if (existsSync(next)) writeFileSync('${folderInUseMarkerFile}', '');
} catch {
  // The old version has to start also where nothing can be told.
}
// Held all the time, it is started where it lies.
const home = existsSync(application) ? application : previous;
const locate = (text) => (text?.startsWith(application + sep) ? home + text.slice(application.length) : text);
// Whoever stands in the program's folder holds it, and the next version could not take its place.
if (program) spawn(locate(program), args.map(locate), { cwd: homedir(), detached: true, stdio: 'ignore' }).unref();
// The player's own way to the program leads to its old place: the new version takes it as soon as it is free.
while (!existsSync(application) && existsSync(next)) {
  move(next, application);
  await wait(1000);
}
`;
