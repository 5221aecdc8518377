/** The program's only window. */
import type { Desktop, DesktopWindow, SchemeHandler, Size, WindowContents } from '../../desktop/desktop.ts';
import { createWindowSizeStorage, smallestContentSize } from './windowSizeStorage.ts';

export interface MainWindow {
  /** Null before the window has opened, and after it was closed. */
  readonly current: DesktopWindow | null;
  /** Begins to open the window, and doesn't wait until it is open. The page's scripts start only after `createWindow`. */
  startWindow(locale: string, page: SchemeHandler): Promise<void>;
  /** Gives the window what the page's scripts need, so that they can start. Resolves when the window is open. */
  createWindow(contents: WindowContents): Promise<void>;
  /** Stores the window's size for the next start. */
  captureWindowState(): void;
  /** Sets the size of the whole window, frame included, and centres it. */
  resize(size: Size): Promise<void>;
  /** Closes the window at once. After that, no window opens any more. */
  destroy(): void;
}

export const createMainWindow = (desktop: Pick<Desktop, 'folders' | 'openWindow'>): MainWindow => {
  const windowState = () => createWindowSizeStorage(desktop.folders.userData);
  let opening: Promise<DesktopWindow> | undefined;
  let opened: DesktopWindow | null = null;
  let fill = (_contents: WindowContents): void => undefined;
  let giveUp = (): void => undefined;
  let over = false;
  const current = () => (opened?.destroyed ? null : opened);

  return {
    get current() {
      return current();
    },
    startWindow: (locale, page) =>
      new Promise((onStarting) => {
        const contents = new Promise<WindowContents>((resolve, reject) => {
          fill = resolve;
          giveUp = () => reject(new Error('WINDOW_NOT_WANTED'));
        });
        opening = desktop.openWindow({
          title: 'Wingloom',
          size: windowState().loadWindowState(),
          minimumSize: smallestContentSize,
          aspectRatio: 16 / 9,
          page,
          locale,
          onStarting,
          contents,
        });
        // If the window can't be opened, `createWindow` reports the error later. Without these two lines, the error would count
        // as uncaught until then.
        opening.catch(() => onStarting());
        contents.catch(() => undefined);
      }),
    createWindow: async (contents) => {
      fill({
        ...contents,
        onCall: (call) => {
          // The page can make its first call before `openWindow` has resolved, so the window is taken from the call.
          opened ??= call.window;
          return contents.onCall(call);
        },
      });
      opened = (await opening) ?? null;
      // If the program was asked to end while the window was opening, the window is closed again.
      if (over) opened?.destroy();
    },
    captureWindowState: () => {
      const window = current();
      if (window) windowState().saveWindowState(window.contentSize);
    },
    resize: async (size) => {
      await current()?.setOuterSize(size);
      await current()?.centre();
    },
    destroy: () => {
      over = true;
      giveUp();
      current()?.destroy();
    },
  };
};

/** To be called when the player starts the program a second time. */
export const focusExistingWindow = async (window: DesktopWindow | null): Promise<'noWindow' | 'restored' | 'focused'> => {
  if (!window || window.destroyed) return 'noWindow';
  const { minimised } = window;
  if (minimised) await window.restore();
  await window.focus();
  return minimised ? 'restored' : 'focused';
};
