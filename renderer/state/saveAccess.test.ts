import { expect, test, vi } from 'vitest';
import { readSaveForNewStore } from './saveAccess.ts';

test('the stores of a loading page share one reading, and none of them gets an old one', async () => {
  const loadSync = vi.fn(() => ({ hubs: [`RK${loadSync.mock.calls.length}`] }));
  vi.stubGlobal('window', { gameStateAPI: { loadSync } });
  expect([readSaveForNewStore(), readSaveForNewStore()]).toEqual([{ hubs: ['RK1'] }, { hubs: ['RK1'] }]);
  await Promise.resolve();
  expect(readSaveForNewStore()).toEqual({ hubs: ['RK2'] });
});
