/** The one window of the program. */
import type { Desktop, DesktopWindow, Size, WindowOptions } from '../../desktop/desktop.ts';
import { smallestContentSize, type WindowState } from './windowState.ts';

export interface MainWindow {
  /** Null before the window is there and after it is gone. */
  readonly current: DesktopWindow | null;
  /** Lets the window start, which takes a while, and comes back at once. It stays empty. */
  startWindow(): Promise<void>;
  /** Shows the page. */
  createWindow(): Promise<void>;
  /** Stores the size for the next start. */
  captureWindowState(): void;
  /** Sets the size of the whole window, frame included, and centres it. */
  resize(size: Size): Promise<void>;
  /** Ends the window at once; from here on none opens any more. */
  destroy(): void;
}

type SetByMainWindow = 'title' | 'size' | 'minimumSize' | 'aspectRatio' | 'background' | 'onStarting' | 'loadAfter';

export interface MainWindowOptions {
  readonly desktop: Pick<Desktop, 'openWindow'>;
  readonly windowState: WindowState;
  readonly options: Omit<WindowOptions, SetByMainWindow>;
}

export const createMainWindow = ({ desktop, windowState, options }: MainWindowOptions): MainWindow => {
  let opening: Promise<DesktopWindow> | undefined;
  let opened: DesktopWindow | null = null;
  let showPage = (): void => undefined;
  let giveUp = (): void => undefined;
  let over = false;
  const current = () => (opened?.destroyed ? null : opened);

  return {
    get current() {
      return current();
    },
    startWindow: () =>
      new Promise((onStarting) => {
        const loadAfter = new Promise<void>((resolve, reject) => {
          showPage = resolve;
          giveUp = () => reject(new Error('WINDOW_NOT_WANTED'));
        });
        opening = desktop.openWindow({
          ...options,
          title: 'Wingloom',
          size: windowState.loadWindowState(),
          minimumSize: smallestContentSize,
          aspectRatio: 16 / 9,
          background: '#000000',
          onStarting,
          loadAfter,
          onCall: (call) => {
            // The page may speak before `openWindow` has answered.
            opened ??= call.window;
            return options.onCall(call);
          },
        });
        // `createWindow` tells of failures; whoever gave up wants to hear of none.
        opening.catch(() => onStarting());
        loadAfter.catch(() => undefined);
      }),
    createWindow: async () => {
      showPage();
      opened = (await opening) ?? null;
      // The program was asked to end meanwhile.
      if (over) opened?.destroy();
    },
    captureWindowState: () => {
      const window = current();
      if (window) windowState.saveWindowState(window.contentSize);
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
