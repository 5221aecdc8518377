/**
 * What the main process asks of the desktop it runs on: one lock, one window with a page, and a few
 * services. Nothing here knows the game, so that another shell can take the place of the present one.
 */
import type { ShellUpdater } from './updater.ts';

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Folders {
  /** The program's own folder: the project folder, or where the program is installed. */
  readonly application: string;
  /** Shipped data that is read only. */
  readonly resources: string;
  readonly userData: string;
}

/** One message of the page. What `onCall` gives back, or fails with, travels back to the page. */
export interface PageCall {
  readonly kind: 'request' | 'sync' | 'oneWay';
  readonly channel: string;
  readonly args: readonly unknown[];
  readonly window: DesktopWindow;
}

/** Answers the requests of one scheme. */
export type SchemeHandler = (request: Request) => Promise<Response>;

export interface WindowOptions {
  readonly title: string;
  readonly size: Size;
  readonly minimumSize: Size;
  /** Width by height, kept for the content area. */
  readonly aspectRatio: number;
  /** The page's own files, at the root of its origin. The page is painted at once, its scripts wait for the contents. */
  readonly page: SchemeHandler;
  /** Language tag of the page engine. */
  readonly locale: string;
  /** The window is on its way: whoever has something long to do can do it meanwhile. */
  readonly onStarting?: () => void;
  /** The window goes when this fails. */
  readonly contents: Promise<WindowContents>;
}

/** What the page speaks with. */
export interface WindowContents {
  /** Source text of the script that runs before the page's own scripts, at every load. */
  readonly bridgeScript: string;
  readonly schemes: Readonly<Record<string, SchemeHandler>>;
  readonly onCall: (call: PageCall) => unknown;
  /** The player wants to close the window. It stays until `destroy`. */
  readonly onCloseRequested: () => void;
  /** The window is gone, whoever ended it. */
  readonly onClosed: () => void;
  /** The page asked for a window of its own, which it never gets. */
  readonly onNewWindowRefused: (url: string) => void;
}

export interface SaveFilter {
  readonly name: string;
  readonly extension: string;
  readonly mediaType: string;
}

export interface DesktopWindow {
  readonly destroyed: boolean;
  readonly minimised: boolean;
  /** The content area's size as last seen. */
  readonly contentSize: Size;
  /** Sets the size of the whole window, frame included. */
  setOuterSize(size: Size): Promise<void>;
  centre(): Promise<void>;
  restore(): Promise<void>;
  focus(): Promise<void>;
  reload(): Promise<void>;
  /** Ends the window at once: from here on its page reaches nothing any more. */
  destroy(): void;
  /** Lost when no page listens. False when one is there and doesn't take what waits for it. */
  push(channel: string, payload: readonly unknown[]): boolean;
  /** Lets the player choose a place for the bytes. */
  saveFile(name: string, filter: SaveFilter, bytes: Uint8Array): Promise<'saved' | 'cancelled' | 'failed'>;
  copyText(text: string): Promise<void>;
  copyPng(bytes: Uint8Array): Promise<void>;
}

/** Encrypts texts with a key that the operating system keeps for this user. */
export interface SecretStore {
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

export interface Desktop {
  /** False for everything started from the project folder. */
  readonly packaged: boolean;
  readonly version: string;
  readonly locale: string;
  readonly folders: Folders;
  readonly secrets: SecretStore;
  readonly updater: ShellUpdater;
  /** From here on `folders.userData` is this folder. */
  useUserDataFolder(folder: string): void;
  /** True for the one running program; it hears of every later start. */
  takeSingleInstanceLock(onSecondStart: () => void): Promise<boolean>;
  /** Fails with BROWSER_GONE when the player closes the window before it has its page. */
  openWindow(options: WindowOptions): Promise<DesktopWindow>;
  /**
   * Shows a text with one button, in a window of its own, and waits until the player has read it. Some computers can show
   * it only in English.
   */
  showMessage(title: string, message: string, english: string): Promise<void>;
  /** Opens an address in the system's own browser. */
  openExternal(url: string): Promise<void>;
  /** The returned function ends the watch. */
  watchPower(listener: (event: 'suspend' | 'resume') => void): () => void;
  /** The system, or whoever started the program, asks it to end. */
  onQuitRequested(listener: () => void): void;
  exit(code: number): void;
}
