/** What the updater needs of an installer of new versions. */

export interface DownloadProgress {
  readonly percent?: number;
  readonly transferred?: number;
  readonly total?: number;
  readonly bytesPerSecond?: number;
}

export interface ShellUpdater {
  /** A generic feed, read with single-range requests only. */
  setFeedURL(url: string): void;
  /** Sent with every request for the feed and the download. */
  setRequestHeaders(headers: Readonly<Record<string, string>>): void;
  checkForUpdates(): Promise<{ readonly updateInfo: { readonly version?: string; readonly releaseNotes?: unknown } }>;
  downloadUpdate(): Promise<void>;
  /** The code of why the last version that was to be installed is not. It is told once. */
  takeInstallFailure(): string | null;
  quitAndInstall(silent: boolean, runAfterwards: boolean): void;
  /** Both return the function that ends the subscription. */
  onProgress(listener: (progress: DownloadProgress) => void): () => void;
  onError(listener: (error: unknown) => void): () => void;
}
