/** The one window of the program. */
import type { Desktop, DesktopWindow, SchemeHandler, Size, WindowContents } from '../../desktop/desktop.ts';
import { createWindowState, smallestContentSize } from './windowState.ts';

export interface MainWindow {
  /** Null before the window is there and after it is gone. */
  readonly current: DesktopWindow | null;
  /** Lets the window start, which takes a while, and comes back at once. It shows the page, whose scripts don't run yet. */
  startWindow(locale: string, page: SchemeHandler): Promise<void>;
  /** Lets the page begin. */
  createWindow(contents: WindowContents): Promise<void>;
  /** Stores the size for the next start. */
  captureWindowState(): void;
  /** Sets the size of the whole window, frame included, and centres it. */
  resize(size: Size): Promise<void>;
  /** Ends the window at once; from here on none opens any more. */
  destroy(): void;
}

export const createMainWindow = (desktop: Pick<Desktop, 'folders' | 'openWindow'>): MainWindow => {
  const windowState = () => createWindowState(desktop.folders.userData);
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
        // `createWindow` tells of failures; whoever gave up wants to hear of none.
        opening.catch(() => onStarting());
        contents.catch(() => undefined);
      }),
    createWindow: async (contents) => {
      fill({
        ...contents,
        onCall: (call) => {
          // The page may speak before `openWindow` has answered.
          opened ??= call.window;
          return contents.onCall(call);
        },
      });
      opened = (await opening) ?? null;
      // The program was asked to end meanwhile.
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

/** For a second start of the program. */
export const focusExistingWindow = async (window: DesktopWindow | null): Promise<'noWindow' | 'restored' | 'focused'> => {
  if (!window || window.destroyed) return 'noWindow';
  const { minimised } = window;
  if (minimised) await window.restore();
  await window.focus();
  return minimised ? 'restored' : 'focused';
};
