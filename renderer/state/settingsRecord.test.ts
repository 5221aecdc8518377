import { afterEach, expect, test, vi } from 'vitest';
import { changeSettings, DEFAULT_SETTINGS, loadSettings } from './settingsRecord.ts';

const store = (stored: string | null) => {
  const items = new Map(stored === null ? [] : [['wl_settings', stored]]);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => items.set(key, value),
  });
  return items;
};
afterEach(() => vi.unstubAllGlobals());

test.each([
  [null, {}],
  ['not JSON', {}],
  ['null', {}],
  ['{"theme":"pink"}', {}],
  ['{"theme":"olive"}', { theme: 'olive' }],
  ['{"muteBgmDuringFlight":0}', {}],
  ['{"muteBgmDuringFlight":false}', { muteBgmDuringFlight: false }],
  ['{"later":1,"musicVolume":80}', { later: 1, musicVolume: 80 }],
])('settings that are stored as %s get default values for missing or invalid fields', (stored, differences) => {
  store(stored);
  expect(loadSettings()).toEqual({ ...DEFAULT_SETTINGS, ...differences });
});

test("a change of settings keeps stored fields that this version of the game doesn't know", () => {
  const items = store('{"later":1}');
  const events: Event[] = [];
  vi.stubGlobal('window', { dispatchEvent: (event: Event) => events.push(event) });
  changeSettings(loadSettings(), { sfxVolume: 5 });
  expect(JSON.parse(items.get('wl_settings') ?? '')).toEqual({ ...DEFAULT_SETTINGS, later: 1, sfxVolume: 5 });
  expect(events).toMatchObject([{ type: 'wl:settings-changed', detail: { sfxVolume: 5 } }]);
});
