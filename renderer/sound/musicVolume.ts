/** How loud music is. Read anew at each use: the player may move the slider while a piece plays. */
import { loadSettings } from '../state/settingsRecord.ts';
import { tell } from '../state/windowEvents.ts';

export const getMusicVolume01 = (): number => Math.min(1, Math.max(0, loadSettings().musicVolume / 100));

export const suspendBgm = (): void => tell('wl:bgm-suspend');
export const resumeBgm = (): void => tell('wl:bgm-resume');
