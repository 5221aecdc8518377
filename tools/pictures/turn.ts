/** Two builds at once would draw everything twice. The second waits, and then finds it drawn. */
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';

export const takeTurn = async (folder: string): Promise<void> => {
  const sign = path.join(folder, 'being-drawn');
  mkdirSync(folder, { recursive: true });
  while (!isMine(sign)) {
    if (isRunning(Number(readFileSync(sign, 'utf8')))) await setTimeout(300);
    else rmSync(sign, { force: true });
  }
  process.on('exit', () => rmSync(sign, { force: true }));
};

const isMine = (sign: string): boolean => {
  try {
    writeFileSync(sign, String(process.pid), { flag: 'wx' });
    return true;
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'EEXIST') return false;
    throw error;
  }
};

const isRunning = (id: number): boolean => {
  try {
    return process.kill(id, 0);
  } catch {
    return false; // It was stopped before it could take its sign away.
  }
};
