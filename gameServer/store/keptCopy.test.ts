import { mkdtempSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startSandbox } from '../sandbox.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';

test.each<[string, (file: string) => void]>([
  ['deleted', (file) => rmSync(file)],
  ['emptied', (file) => writeFileSync(file, '')],
  ['cut in half', (file) => truncateSync(file, statSync(file).size / 2)],
  ['overwritten', (file) => writeFileSync(file, 'x'.repeat(9999))],
])('a career whose file was %s goes on as it was at the last start', async (_, damage) => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'kept-copy-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const play = async <Answer>(work: (player: TestPlayer) => Promise<Answer>): Promise<Answer> => {
    const sandbox = await startSandbox({ folder, survivesPowerCut: false, saveSecret: 'secret' });
    const answer = await work(createTestPlayer(sandbox));
    await sandbox.close();
    return answer;
  };
  const borrow = ({ call }: TestPlayer) => call('POST /v1/economy/loan/borrow', { amount: 5000 });
  await play(async (player) => {
    await player.foundCompany();
    await borrow(player);
  });
  await play(borrow);
  damage(path.join(folder, 'server.db'));
  const { economy } = await play(({ call }) => call('GET /v1/state/sync', {}));
  expect(economy).toMatchObject({ balance: 105_000, loan_amount: 5000 });
});
