import { expect, test, vi } from 'vitest';

vi.mock('@maplibre/maplibre-gl-leaflet', () => ({ maplibreGL: vi.fn() }));
vi.mock('leaflet', () => ({ tileLayer: vi.fn() }));
vi.mock('maplibre-gl', () => ({ setWorkerUrl: vi.fn() }));

test('every map begins with the layer that was chosen last, or with the dark one', async () => {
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
