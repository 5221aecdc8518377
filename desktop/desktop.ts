/**
 * Describes what the main process needs from the desktop: a lock that only one running program can hold, a window with a page,
 * and a few services. `realDesktopServices.ts` is the real desktop, and `simulatedDesktop.ts` simulates one for tests.
 */
import type { ShellUpdater } from './programUpdaterTypes.ts';

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface ProgramFolders {
  /** The program's own folder: the project folder, or where the program is installed. */
  readonly application: string;
  /** The folder with the data that is installed with the program. The program only reads it. */
  readonly resources: string;
  readonly userData: string;
}

/** One message from the page. What `onCall` returns or throws is sent back, unless `kind` is `oneWay`. */
export interface PageCallWithWindow {
  readonly kind: 'request' | 'sync' | 'oneWay';
  readonly channel: string;
  readonly args: readonly unknown[];
  readonly window: DesktopWindow;
}

/** Answers the page's requests for addresses of one scheme, such as `app:`. */
export type SchemeHandler = (request: Request) => Promise<Response>;

export interface WindowOptions {
  readonly title: string;
  readonly size: Size;
  readonly minimumSize: Size;
  /** Width divided by height. The page's area keeps this ratio. */
  readonly aspectRatio: number;
  /** Serves the page's files. The page is painted at once, but its scripts wait for `contents`. */
  readonly page: SchemeHandler;
  /** The language in which the browser runs the page, such as "ko-KR". */
  readonly locale: string;
  /** Called while the browser starts, so that long work in this callback doesn't delay the window. */
  readonly onStarting?: () => void;
  /** Resolves when the main process can answer the page. If the promise fails, the window is closed. */
  readonly contents: Promise<WindowContents>;
}

/** What the main process provides for the page, and how it answers the page and the player. */
export interface WindowContents {
  /** Source text of the script that runs before the page's own scripts, at every load. */
  readonly bridgeScript: string;
  readonly schemes: Readonly<Record<string, SchemeHandler>>;
  readonly onCall: (call: PageCallWithWindow) => unknown;
  /** Called when the player wants to close the window, which stays open until `destroy`. */
  readonly onCloseRequested: () => void;
  /** Called when the window is gone, no matter what ended it. */
  readonly onClosed: () => void;
  /** Called when the page tries to open another window, which is never allowed. */
  readonly onNewWindowRefused: (url: string) => void;
}

export interface DownloadFileType {
  readonly name: string;
  readonly extension: string;
  readonly mediaType: string;
}

export interface DesktopWindow {
  readonly destroyed: boolean;
  readonly minimised: boolean;
  /** The last known size of the page's area. */
  readonly contentSize: Size;
  /** Sets the size of the whole window, frame included. */
  setOuterSize(size: Size): Promise<void>;
  centre(): Promise<void>;
  restore(): Promise<void>;
  focus(): Promise<void>;
  reload(): Promise<void>;
  /** Closes the window at once. Messages that its page still sends are ignored. */
  destroy(): void;
  /** Sends a message to the page. Returns false when too many messages already wait for a page that isn't connected. */
  push(channel: string, payload: readonly unknown[]): boolean;
  /** Lets the player choose where to save the bytes. */
  saveFile(name: string, type: DownloadFileType, bytes: Uint8Array): Promise<'saved' | 'cancelled' | 'failed'>;
  copyText(text: string): Promise<void>;
  copyPng(bytes: Uint8Array): Promise<void>;
}

/** Encrypts texts with a key that the operating system keeps for this user. */
export interface SecretStore {
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

export interface Desktop {
  /** Whether this is an installed program, and not one that was started from the project folder. */
  readonly packaged: boolean;
  readonly version: string;
  readonly locale: string;
  readonly folders: ProgramFolders;
  readonly secrets: SecretStore;
  readonly updater: ShellUpdater;
  /** After this call, `folders.userData` is this folder. */
  useUserDataFolder(folder: string): void;
  /**
   * Returns true when no other running program holds the lock. Otherwise returns false, and the program that holds the lock calls
   * its own `onSecondStart`.
   */
  takeSingleInstanceLock(onSecondStart: () => void): Promise<boolean>;
  /** Fails with "BROWSER_GONE" when the player closes the window before its page is ready. */
  openWindow(options: WindowOptions): Promise<DesktopWindow>;
  /**
   * Shows a message with one button, and waits until the player has read it. Where the system can't show Korean or Japanese
   * letters, it shows `english` instead.
   */
  showMessage(title: string, message: string, english: string): Promise<void>;
  /** Opens an address in the system's own browser. */
  openExternal(url: string): Promise<void>;
  /** Calls the listener when the computer goes to sleep or wakes, until the returned function is called. */
  watchPower(listener: (event: 'suspend' | 'resume') => void): () => void;
  /** The listener is called when the system asks the program to end, for example by SIGTERM. */
  onQuitRequested(listener: () => void): void;
  exit(code: number): void;
}
