/** The page's end of the messages between window and main process. */
export interface PageMessages {
  /** Fails with an error that carries the main process's error text. */
  request(channel: string, args: readonly unknown[]): Promise<unknown>;
  /** Holds the page's thread until the main process has answered. */
  sync(channel: string, args: readonly unknown[]): unknown;
  send(channel: string, args: readonly unknown[]): void;
  /** The returned function removes exactly this listener. */
  on(channel: string, listener: (...payload: unknown[]) => void): () => void;
}
