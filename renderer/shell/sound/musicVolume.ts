/** How loud music is. Read anew at each use: the player may move the slider while a piece plays. */
import { loadSettings } from '../settingsRecord.ts';

export const getMusicVolume01 = (): number => Math.min(1, Math.max(0, loadSettings().musicVolume / 100));

export const suspendBgm = (): boolean => window.dispatchEvent(new Event('wl:bgm-suspend'));
export const resumeBgm = (): boolean => window.dispatchEvent(new Event('wl:bgm-resume'));
