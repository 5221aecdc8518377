/**
 * Lets the player save a file, as a download of the page. For downloads the browser shows the system's plain dialog. If the page
 * wrote the file itself, the dialog would contain a warning about "this site".
 */
import { existsSync, renameSync } from 'node:fs';
import type { DownloadFileType } from '../desktop.ts';
import type { DevtoolsSession } from './devtoolsProtocolClient.ts';
import { runInPage } from './runInPage.ts';
import type { Browser } from './startBrowser.ts';

interface Progress {
  readonly guid: string;
  readonly state: 'inProgress' | 'completed' | 'canceled';
  readonly filePath?: string;
}

type Outcome = 'saved' | 'cancelled' | 'failed';

const downloadScript = `(name, type, base64) => {
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([bytes], { type }));
  link.download = name;
  link.click();
}`;

// If a download is cancelled this soon after the player has chosen a file, it has really failed: no player is that fast.
const writesWithinMs = 100;

export const saveAsDownload = async (
  { devtools, page, ended }: Browser,
  name: string,
  { extension, mediaType }: DownloadFileType,
  bytes: Uint8Array,
): Promise<Outcome> => {
  await devtools.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
  const outcome = followNextDownload(devtools, `.${extension}`);
  await runInPage(page, downloadScript, name, mediaType, Buffer.from(bytes).toString('base64'));
  return Promise.race([outcome, ended.then(() => 'failed' as const)]);
};

const followNextDownload = (devtools: DevtoolsSession, extension: string): Promise<Outcome> =>
  new Promise((resolve) => {
    let id = '';
    let progressAt = 0;
    devtools.once('Browser.downloadWillBegin', ({ guid }) => {
      id = guid;
    });
    const follow = ({ guid, state, filePath }: Progress) => {
      if (guid !== id) return;
      if (state === 'inProgress') {
        progressAt = performance.now();
        return;
      }
      devtools.off('Browser.downloadProgress', follow);
      if (state === 'completed') {
        if (filePath) addExtension(filePath, extension);
        resolve('saved');
      } else {
        resolve(performance.now() - progressAt < writesWithinMs ? 'failed' : 'cancelled');
      }
    };
    devtools.on('Browser.downloadProgress', follow);
  });

/** Adds the extension to the saved file's name if it is missing, since some dialogs don't add it. */
const addExtension = (file: string, extension: string): void => {
  const named = file + extension;
  if (!file.toLowerCase().endsWith(extension) && !existsSync(named)) renameSync(file, named);
};
