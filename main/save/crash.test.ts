import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { createTemporarySave, type TemporarySave } from './temporarySave.ts';

/** `KILLS=500 npx vitest run main/save/crash` for a long run. */
const kills = Number(process.env.KILLS ?? 8);
const savesAtOnce = 4;

/** Gives what the process told, line by line. */
const runAndKill = async (save: TemporarySave): Promise<string[]> => {
  const program = path.join(import.meta.dirname, 'killedRun.ts');
  const args = ['--import', 'tsx', program, save.userData, save.getMasterDbPath('')];
  const child = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'pipe'] });
  const errors = text(child.stderr);
  const told: string[] = [];
  child.stdout.setEncoding('utf8').on('data', (data: string) => told.push(data));
  await Promise.race([once(child.stdout, 'data'), once(child, 'close')]);
  await wait(Math.random() * 250);
  child.kill('SIGKILL');
  if (child.exitCode !== null || child.signalCode === null) await once(child, 'close');
  if (child.signalCode !== 'SIGKILL') throw new Error(`It ended by itself:\n${await errors}`);
  return told.join('').split('\n').slice(0, -1);
};

test('a program killed at any moment finds every confirmed write at its next start', {
  timeout: 10_000 + kills * 2000,
}, async () => {
  const counts = { openings: 0, writes: 0, seals: 0, killedWhileSealing: 0 };
  const killRepeatedly = async (): Promise<void> => {
    const save = createTemporarySave();
    let confirmed = 0;
    for (let kill = 0; kill < kills / savesAtOnce; kill += 1) {
      const told = await runAndKill(save);
      for (const [event, first, second] of told.map((line) => line.split(' '))) {
        if (event === 'found') {
          counts.openings += 1;
          // One write may have been under way: in both files, in the first, or in none.
          expect([confirmed, confirmed + 1]).toContain(Number(first));
          expect([confirmed, Number(first)]).toContain(Number(second));
          confirmed = Number(second);
        }
        if (event === 'wrote') confirmed = Number(first);
        if (event === 'wrote') counts.writes += 1;
        if (event === 'sealed') counts.seals += 1;
      }
      if (told.at(-1)?.startsWith('wrote')) counts.killedWhileSealing += 1;
      expect(readdirSync(save.saveDir).filter((name) => name.includes('damaged'))).toEqual([]);
    }
    save.remove();
  };
  await Promise.all(Array.from({ length: savesAtOnce }, killRepeatedly));
  console.log(`${kills} kills:`, counts);
  expect(counts.openings).toBeGreaterThan(kills / 2);
});
