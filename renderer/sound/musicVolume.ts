/**
 * Tells the volume of the music, and pauses the music for films. The volume is read again at each use, since the player can
 * change it during a piece.
 */

import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { loadSettings } from '../state/settingsRecord.ts';

export const getMusicVolume01 = (): number => Math.min(1, Math.max(0, loadSettings().musicVolume / 100));

export const suspendBgm = (): void => sendEventWithinPage('wl:bgm-suspend');
export const resumeBgm = (): void => sendEventWithinPage('wl:bgm-resume');
