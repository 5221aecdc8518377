import { expect, test, vi } from 'vitest';

vi.mock('maplibre-gl', () => ({ setWorkerUrl: vi.fn() }));

test('a map opens with the base layer that the player chose last or, without a valid choice, with the dark layer', async () => {
  const storage = new Map<string, string>();
  vi.stubGlobal('localStorage', { getItem: (key: string) => storage.get(key) ?? null, setItem: storage.set.bind(storage) });
  const { normalizeMapTileTheme, saveMapTileTheme } = await import('./baseLayers.ts');
  expect(normalizeMapTileTheme()).toBe('dark');
  expect(storage.size).toBe(0);
  saveMapTileTheme('terrain');
  expect(normalizeMapTileTheme()).toBe('terrain');
  storage.set('wl_map_tile', 'satellite');
  expect(normalizeMapTileTheme()).toBe('dark');
  expect(storage.get('wl_map_tile')).toBe('dark');
});
