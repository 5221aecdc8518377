/** Describes the part of the desktop that downloads and installs new versions of the game. */

export interface DownloadProgress {
  readonly percent?: number;
  readonly transferred?: number;
  readonly total?: number;
  readonly bytesPerSecond?: number;
}

export interface ShellUpdater {
  /** Sets the address of the folder that holds `latest.json`. */
  setFeedURL(url: string): void;
  /** Sets the headers of all requests to the feed's host. */
  setRequestHeaders(headers: Readonly<Record<string, string>>): void;
  checkForUpdates(): Promise<{ readonly updateInfo: { readonly version?: string; readonly releaseNotes?: unknown } }>;
  downloadUpdate(): Promise<void>;
  /** Returns the error code of the last installation if it has failed, or else null. Each failure is returned only once. */
  takeInstallFailure(): string | null;
  quitAndInstall(silent: boolean, runAfterwards: boolean): void;
  /** Both return the function that ends the subscription. */
  onProgress(listener: (progress: DownloadProgress) => void): () => void;
  onError(listener: (error: unknown) => void): () => void;
}
