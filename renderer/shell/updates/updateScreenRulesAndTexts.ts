/** Decides when an update keeps the player out of the game, and what the update screen says. */
import type { UpdateState } from '../../../bridge/programUpdates.ts';
import { getLang } from '../../texts/language.ts';
import { type TextKey, t } from '../../texts/texts.ts';

export const isForceUpdate = ({ belowMinimum }: UpdateState): boolean => belowMinimum;

export const canDismissUpdate = (state: UpdateState): boolean => !isForceUpdate(state) && state.phase === 'available';

export const isDownloadPhase = ({ phase }: UpdateState): boolean =>
  phase === 'downloading' || phase === 'downloaded' || phase === 'installing';

const isBlockingUpdatePhase = (state: UpdateState): boolean =>
  state.phase === 'available' || isDownloadPhase(state) || (state.phase === 'error' && state.error?.code !== 'check-failed');

/** Whether the update screen has to replace the game. During a flight, only a required update does that. */
export const shouldBlockGameEntry = (state: UpdateState, dismissed: boolean, isFlying = false): boolean =>
  isForceUpdate(state) || (!isFlying && isBlockingUpdatePhase(state) && !(dismissed && state.phase === 'available'));

const statusKeys: Partial<Record<UpdateState['phase'], TextKey>> = {
  checking: 'upd_checking',
  available: 'upd_available',
  downloading: 'upd_downloading',
  downloaded: 'upd_downloaded',
  installing: 'upd_installing',
};

export const pickUpdateStatusTextKey = (state: UpdateState): TextKey | undefined => {
  if (isForceUpdate(state) && !isDownloadPhase(state)) return 'upd_force_message';
  if (state.phase !== 'error') return statusKeys[state.phase];
  return state.error?.code === 'download-failed' ? 'upd_error_download' : 'upd_error_install';
};

const refusals: Readonly<Partial<Record<string, TextKey>>> = {
  UPDATE_SERVER_UNREACHABLE: 'ss_err_network',
  UPDATE_FEED_UNREADABLE: 'ss_err_network',
  UPDATE_DISK_FULL: 'upd_refused_full',
  UPDATE_FOLDER_READ_ONLY: 'upd_refused_folder',
  UPDATE_FOLDER_HOLDS_SAVE: 'upd_refused_save',
  UPDATE_FOLDER_HELD: 'upd_refused_held',
  // Unpacking fails only if the program can't write to its own folder. The archive itself is intact, because its signature has
  // been checked.
  UPDATE_NOT_UNPACKED: 'upd_refused_folder',
  UPDATE_NOT_NEWER: 'upd_refused_unverified',
  UPDATE_KEY_MISSING: 'upd_refused_unverified',
  UPDATE_NOT_GENUINE: 'upd_refused_unverified',
  UPDATE_ADDRESS_NOT_SAFE: 'upd_refused_unverified',
  UPDATE_DAMAGED: 'upd_refused_damaged',
};

/** Returns what the player can do about an error. An unknown message is returned as it is. */
export const pickUpdateErrorText = (message: string): string => {
  // A message such as "HTTP 500" means that the update server has answered with an error.
  const key = message.startsWith('HTTP ') ? 'ss_err_network' : refusals[message];
  return key ? t(key) : message;
};

/** Returns the release notes in the player's language, or in another one if they aren't translated. */
export const pickReleaseNotes = ({ releaseNotes, releaseNotesByLanguage: notes }: UpdateState): string =>
  notes?.[getLang()] || releaseNotes || notes?.en || notes?.ko || notes?.ja || '';

export const formatBytes = (bytes: number): string => {
  if (!Number.isFinite(bytes) || bytes <= 0) return '0 MB';
  const power = Math.min(3, Math.floor(Math.log2(bytes) / 10));
  const size = bytes / 1024 ** Math.max(0, power);
  return `${size.toFixed(power > 0 ? 1 : 0)} ${['B', 'KB', 'MB', 'GB'][Math.max(0, power)]}`;
};

export const formatSpeed = (bytesPerSecond: number): string =>
  Number.isFinite(bytesPerSecond) && bytesPerSecond > 0 ? `${formatBytes(bytesPerSecond)}/s` : '';
