/** What the main process holds while the player looks through a large company. */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { foundCompany } from '../../e2e/company.ts';
import { startSandbox } from '../../gameServer/sandbox.ts';
import { growCompany } from './gameServer.ts';

const rounds = 10;
const screenMs = 500;

/** In megabytes, as the system counts them: with the program's own files. Linux only. */
export const measureMemory = async (): Promise<number> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-memory-'));
  const sandbox = await startSandbox({ folder, survivesPowerCut: false, autoSignIn: true });
  try {
    const captain = await foundCompany(sandbox, 'Bench Air');
    try {
      const player = sandbox.switches.log().find(({ google_sub }) => google_sub !== null)?.google_sub;
      growCompany(sandbox, player ?? '');
      await captain.reload();
      for (let round = 0; round < rounds; round += 1) {
        for (const screen of ['Aircraft', '← Back', 'Company', '← Back']) {
          await captain.press(screen);
          await wait(screenMs);
        }
      }
      const [, kilobytes] = /^VmRSS:\s*(\d+)/m.exec(readFileSync(`/proc/${captain.pid}/status`, 'utf8')) ?? [];
      return Number(kilobytes) / 1024;
    } finally {
      await captain.leave();
    }
  } finally {
    await sandbox.close();
    rmSync(folder, { recursive: true });
  }
};
