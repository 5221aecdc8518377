import { expect, test, vi } from 'vitest';
import { readSaveAtPageLoad } from './readAndWriteSave.ts';

test('stores that are created together read the save only once, and stores created later read it again', async () => {
  const loadSync = vi.fn(() => ({ hubs: [`RK${loadSync.mock.calls.length}`] }));
  vi.stubGlobal('window', { gameStateAPI: { loadSync } });
  expect([readSaveAtPageLoad(), readSaveAtPageLoad()]).toEqual([{ hubs: ['RK1'] }, { hubs: ['RK1'] }]);
  await Promise.resolve();
  expect(readSaveAtPageLoad()).toEqual({ hubs: ['RK2'] });
});
