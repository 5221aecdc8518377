/** The one window of the program. */
import type { Desktop, DesktopWindow, Size, WindowOptions } from '../../desktop/desktop.ts';
import { smallestContentSize, type WindowState } from './windowState.ts';

export interface MainWindow {
  /** Null before the window is there and after it is gone. */
  readonly current: DesktopWindow | null;
  createWindow(): Promise<void>;
  /** Stores the size for the next start. */
  captureWindowState(): void;
  /** Sets the size of the whole window, frame included, and centres it. */
  resize(size: Size): Promise<void>;
  /** Ends the window at once; from here on none opens any more. */
  destroy(): void;
}

type SetByMainWindow = 'title' | 'size' | 'minimumSize' | 'aspectRatio' | 'background';

export interface MainWindowOptions {
  readonly desktop: Pick<Desktop, 'openWindow'>;
  readonly windowState: WindowState;
  readonly options: Omit<WindowOptions, SetByMainWindow>;
}

export const createMainWindow = ({ desktop, windowState, options }: MainWindowOptions): MainWindow => {
  let opened: DesktopWindow | null = null;
  let over = false;
  const current = () => (opened?.destroyed ? null : opened);

  return {
    get current() {
      return current();
    },
    createWindow: async () => {
      const window = await desktop.openWindow({
        ...options,
        title: 'Wingloom',
        size: windowState.loadWindowState(),
        minimumSize: smallestContentSize,
        aspectRatio: 16 / 9,
        background: '#000000',
        onCall: (call) => {
          // The page may speak before `openWindow` has answered.
          opened ??= call.window;
          return options.onCall(call);
        },
      });
      opened = window;
      // The program was asked to end meanwhile.
      if (over) window.destroy();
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
