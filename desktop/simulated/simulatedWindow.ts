/** For tests: a window that draws nothing. `page` uses the same `PageMessenger` as the page in a real window. */
import type { DesktopWindow, DownloadFileType, Size, WindowContents } from '../desktop.ts';
import type { FlushableMainProcessClient } from '../page/mainProcessClient.ts';
import { createPageMessenger } from '../pageMessenger.ts';
import { connectPageInMemory } from './connectPageInMemory.ts';

interface SavedFile {
  readonly name: string;
  readonly filter: DownloadFileType;
  readonly bytes: Uint8Array;
}

export interface SimulatedWindow extends DesktopWindow {
  /** The page's side of the connection to the main process. Each reload makes a new one. */
  readonly page: FlushableMainProcessClient;
  minimised: boolean;
  focused: boolean;
  readonly clipboard: { text?: string; png?: Uint8Array };
  readonly savedFiles: readonly SavedFile[];
  /** What `saveFile` returns, in place of the player's choice. */
  saveOutcome: 'saved' | 'cancelled' | 'failed';
  closeByPlayer(): void;
}

export const createSimulatedWindow = (size: Size, contents: WindowContents): SimulatedWindow => {
  // Messages on channels that begin with "desktop:" are meant for the window itself, and not for the main process.
  const link = createPageMessenger((call) =>
    call.channel.startsWith('desktop:') ? undefined : contents.onCall({ ...call, window }),
  );
  const savedFiles: SavedFile[] = [];
  let page = connectPageInMemory(link);
  let contentSize = size;
  let destroyed = false;

  const window: SimulatedWindow = {
    minimised: false,
    focused: true,
    clipboard: {},
    savedFiles,
    saveOutcome: 'saved',
    get page() {
      return page;
    },
    get contentSize() {
      return contentSize;
    },
    get destroyed() {
      return destroyed;
    },
    closeByPlayer: () => {
      if (!destroyed) contents.onCloseRequested();
    },
    setOuterSize: async (size: Size) => {
      contentSize = size;
    },
    centre: async () => undefined,
    restore: async () => {
      window.minimised = false;
    },
    focus: async () => {
      window.focused = true;
    },
    reload: async () => {
      page = connectPageInMemory(link);
    },
    destroy: () => {
      if (destroyed) return;
      destroyed = true;
      link.close();
      queueMicrotask(contents.onClosed);
    },
    push: link.push,
    saveFile: async (name, filter, bytes) => {
      if (window.saveOutcome === 'saved') savedFiles.push({ name, filter, bytes });
      return window.saveOutcome;
    },
    copyText: async (text) => {
      window.clipboard.text = text;
    },
    copyPng: async (bytes) => {
      window.clipboard.png = bytes;
    },
  };
  return window;
};
