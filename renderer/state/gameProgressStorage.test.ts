import { expect, test, vi } from 'vitest';
import { loadPage } from './testStoresFilledFromSave.ts';

test('the page changes a stored string only after the save has accepted the new value', async () => {
  let code: string | null = null;
  const writeProgressSync = () => (code === null ? { ok: true } : { ok: false, code });
  const { takeCalls } = await loadPage(null, { writeProgressSync });
  const { gameProgressStorage: storage, hydrateGameProgressStorage } = await import('./gameProgressStorage.ts');
  expect([storage.getItem('wl_craft_C172'), storage.getEpoch()]).toEqual([null, null]);
  expect(() => storage.setItem('wl_craft_C172', '1')).toThrow('GAME_PROGRESS_NOT_HYDRATED');
  expect(takeCalls()).toEqual([]);

  hydrateGameProgressStorage({ wl_craft_C172: '1' }, 'first');
  storage.setItem('wl_craft_C172', '2');
  expect(takeCalls()).toEqual([['writeProgressSync', 'wl_craft_C172', '2', 'first']]);
  code = 'GAME_PROGRESS_CONTEXT_CHANGED';
  expect(() => storage.setItem('wl_craft_C172', '3')).toThrow(code);
  expect(() => storage.removeItem('wl_craft_C172')).toThrow(code);
  expect(storage.getItem('wl_craft_C172')).toBe('2');
  code = '';
  expect(() => storage.removeItem('wl_craft_C172')).toThrow('GAME_PROGRESS_WRITE_FAILED');
  code = null;
  storage.removeItem('wl_craft_C172');
  expect(storage.getItem('wl_craft_C172')).toBeNull();
  expect(storage.getItem('constructor')).toBeNull();

  storage.setItem('old', '1');
  hydrateGameProgressStorage({}, 'second');
  expect([storage.getItem('old'), storage.getEpoch()]).toEqual([null, 'second']);
});

test('game progress from earlier versions is moved out of `localStorage`, and other entries such as the settings stay there', async () => {
  const removed: string[] = [];
  const kept = ['wl_settings', 'wl_maint_', 'wl_maint_7x', 'my_wl_craft_C172'];
  const moved = ['wl_ferry_pending', 'wl_hub_reserve', 'wl_maintenance_complete_notices', 'wl_maint_7', 'wl_craft_PC_12'];
  const stored = Object.fromEntries([...kept, ...moved].map((key) => [key, '{}']));
  const removeItem = (key: string) => removed.push(key);
  vi.stubGlobal('localStorage', Object.defineProperty(stored, 'removeItem', { value: removeItem }));
  const { collectLegacyGameProgress, hydrateGameProgressStorage } = await import('./gameProgressStorage.ts');
  const found = Object.keys(collectLegacyGameProgress());
  expect(found).toEqual(moved);
  hydrateGameProgressStorage({}, 'epoch', found);
  expect(removed).toEqual(moved);
});
