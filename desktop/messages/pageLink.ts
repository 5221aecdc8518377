/** The main process's end of the messages of one window, whatever carries them. */

/** A two-way line for texts: a WebSocket, or a pair of functions in a test. */
export interface TextLine {
  send(text: string): void;
  close(): void;
  onText(listener: (text: string) => void): void;
  onClose(listener: () => void): void;
}

export interface LinkCall {
  readonly kind: 'request' | 'sync' | 'oneWay';
  readonly channel: string;
  readonly args: readonly unknown[];
}

export interface PageLink {
  attachLine(line: TextLine): void;
  /** Takes the body of a synchronous request and gives its answer's body. */
  answerSync(body: string): string;
  push(channel: string, payload: readonly unknown[]): void;
  /** From here on nothing arrives and nothing leaves. */
  close(): void;
}
