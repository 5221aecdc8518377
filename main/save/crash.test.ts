import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

/** `KILLS=500 npx vitest run main/save/crash` for a long run. */
const kills = Number(process.env.KILLS ?? 8);
const savesAtOnce = 4;
/** About as many files does the program copy, move and delete before it has done everything once. */
const fileChanges = 70;

/** Gives what the process told, line by line. */
const runAndKill = async (save: TemporarySave, betweenFiles: boolean): Promise<string[]> => {
  const program = path.join(import.meta.dirname, 'testKilledRun.ts');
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
  // On Windows a process that kills itself has no signal, but the code of one that failed.
  const wasKilled = child.signalCode === 'SIGKILL' || (process.platform === 'win32' && child.exitCode === 1);
  if (!wasKilled) throw new Error(`It ended by itself:\n${await errors}`);
  return told.join('').split('\n').slice(0, -1);
};

/** What the two databases may hold while the next write is under way: none has it, or the first, or both. */
const whileWriting = (first: number, second: number): string[] => [
  `${first} ${second}`,
  `${first + 1} ${second}`,
  `${first + 1} ${first + 1}`,
];

test('a program killed at any moment finds every confirmed write at its next start', async () => {
  const killedAfter: Record<string, number> = {};
  const killRepeatedly = async (): Promise<void> => {
    const save = createTemporarySave();
    let possible = ['0 0'];
    for (let kill = 0; kill < kills / savesAtOnce; kill += 1) {
      const told = await runAndKill(save, kill % 2 === 0);
      for (const line of told) {
        const [, event, first, second] = /^(found|wrote|restoring|restored) (\d+) (\d+)$/.exec(line) ?? [];
        if (event === 'found') expect(possible).toContain(`${first} ${second}`);
        // A restore brings both databases or none.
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
