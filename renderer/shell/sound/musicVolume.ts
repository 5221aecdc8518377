/** How loud music is. Read anew at each use: the player may move the slider while a piece plays. */
import { DEFAULT_SETTINGS } from '../settingsRecord.ts';

const clampVolume01 = (volume: number): number => (Number.isFinite(volume) ? Math.min(1, Math.max(0, volume)) : 0);

export const getMusicVolume01 = (): number => {
  const usual = DEFAULT_SETTINGS.musicVolume / 100;
  try {
    const { musicVolume } = JSON.parse(localStorage.getItem('wl_settings') ?? '{}');
    return typeof musicVolume === 'number' ? clampVolume01(musicVolume / 100) : usual;
  } catch {
    return usual;
  }
};

export const suspendBgm = (): boolean => window.dispatchEvent(new Event('wl:bgm-suspend'));
export const resumeBgm = (): boolean => window.dispatchEvent(new Event('wl:bgm-resume'));
