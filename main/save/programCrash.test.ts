import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

/** How often the test kills the program. `KILLS=500 npx vitest run main/save/programCrash` makes a long run. */
const kills = Number(process.env.KILLS ?? 8);
const savesAtOnce = 4;
/** The approximate number of file changes (copies, moves and deletions) in one round of `testProgramToKill.ts`. */
const fileChanges = 70;

/**
 * Runs `testProgramToKill.ts` until it is killed, and returns the lines that it has printed. `betweenFiles`: it kills itself
 * between two changes to files, and not at a random time.
 */
const runAndKill = async (save: TemporarySave, betweenFiles: boolean): Promise<string[]> => {
  const program = path.join(import.meta.dirname, 'testProgramToKill.ts');
  const lastChange = betweenFiles ? Math.ceil(Math.random() * fileChanges) : 0;
  const args = [program, save.userData, save.getMasterDbPath(''), String(lastChange)];
  const child = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'pipe'] });
  const errors = text(child.stderr);
  const closed = once(child, 'close');
  const told: string[] = [];
  child.stdout.setEncoding('utf8').on('data', (data: string) => told.push(data));
  await Promise.race([once(child.stdout, 'data'), closed]);
  if (!betweenFiles) {
    await wait(Math.random() * 250);
    child.kill('SIGKILL');
  }
  await closed;
  // On Windows, a process that kills itself ends without a signal, but with the exit code 1.
  const wasKilled = child.signalCode === 'SIGKILL' || (process.platform === 'win32' && child.exitCode === 1);
  if (!wasKilled) throw new Error(`It ended by itself:\n${await errors}`);
  return told.join('').split('\n').slice(0, -1);
};

/**
 * Each write stores the next number in both databases, one after the other. Returns which pairs of numbers are possible if the
 * program is killed during a write.
 */
const whileWriting = (first: number, second: number): string[] => [
  `${first} ${second}`,
  `${first + 1} ${second}`,
  `${first + 1} ${first + 1}`,
];

test('a write that has finished is never lost, at whatever moment the program is killed', async () => {
  const killedAfter: Record<string, number> = {};
  const killRepeatedly = async (): Promise<void> => {
    const save = createTemporarySave();
    let possible = ['0 0'];
    for (let kill = 0; kill < kills / savesAtOnce; kill += 1) {
      const told = await runAndKill(save, kill % 2 === 0);
      for (const line of told) {
        const [, event, first, second] = /^(found|wrote|restoring|restored) (\d+) (\d+)$/.exec(line) ?? [];
        if (event === 'found') expect(possible).toContain(`${first} ${second}`);
        // After a kill during a restore, the databases must be either both the earlier ones, or both the restored ones.
        if (event === 'restoring') possible = [...possible.slice(0, 1), `${first} ${second}`];
        else if (event) possible = whileWriting(Number(first), Number(second));
      }
      const last = told.findLast((line) => !line.startsWith('['))?.split(' ')[0] ?? '';
      killedAfter[last] = (killedAfter[last] ?? 0) + 1;
      expect(readdirSync(save.saveDir).filter((name) => name.includes('damaged'))).toEqual([]);
    }
    save.remove();
  };
  await Promise.all(Array.from({ length: savesAtOnce }, killRepeatedly));
  console.log(`${kills} kills, after the program had told:`, killedAfter);
  expect(Object.keys(killedAfter)).not.toEqual(['started']);
});
