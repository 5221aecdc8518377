/**
 * Speaks the DevTools protocol with the browser that shows the window: JSON messages, each ended by a zero byte, over a pair of
 * pipes that no other program can reach.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { CDPSession } from 'playwright-core';

/** A connection to the browser itself, or to one page of it. */
export type DevtoolsSession = Pick<CDPSession, 'on' | 'once' | 'off' | 'send'>;

export interface Devtools {
  readonly browser: DevtoolsSession;
  page(sessionId: string): DevtoolsSession;
  /** Asks the browser to end. */
  close(): void;
}

interface Incoming {
  readonly id?: number;
  readonly sessionId?: string;
  readonly method?: string;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

interface Waiting {
  readonly method: string;
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
}

/** Once the browser is gone, every call that waits for an answer fails with "BROWSER_GONE". */
export const connectDevtools = (toBrowser: Writable, fromBrowser: Readable): Devtools => {
  const waiting = new Map<number, Waiting>();
  const listeners = new Map<string, EventEmitter>();
  let lastId = 0;
  let gone = false;

  const createSession = (sessionId?: string): DevtoolsSession => {
    const events = new EventEmitter();
    listeners.set(sessionId ?? '', events);
    const send: DevtoolsSession['send'] = (method, params) =>
      new Promise((resolve, reject) => {
        if (gone) {
          reject(new Error('BROWSER_GONE'));
          return;
        }
        lastId += 1;
        waiting.set(lastId, { method, resolve, reject });
        toBrowser.write(`${JSON.stringify({ id: lastId, method, params, sessionId })}\0`);
      });
    // The cast is needed because only `CDPSession` has types for the protocol's events.
    return Object.assign(events, { send }) as unknown as DevtoolsSession;
  };

  const receive = (text: string) => {
    const { id, sessionId = '', method, params, result, error } = JSON.parse(text) as Incoming;
    if (id === undefined) {
      listeners.get(sessionId)?.emit(method ?? '', params);
      return;
    }
    const command = waiting.get(id);
    waiting.delete(id);
    if (error) command?.reject(new Error(`${command.method}: ${error.message}`));
    else command?.resolve(result as never);
  };

  const end = () => {
    gone = true;
    for (const { reject } of waiting.values()) reject(new Error('BROWSER_GONE'));
    waiting.clear();
  };

  // A large message arrives in many pieces. To save time, they are joined only once, when the message is complete.
  let pieces: string[] = [];
  fromBrowser.setEncoding('utf8').on('data', (data: string) => {
    const [rest = '', ...begun] = data.split('\0');
    pieces.push(rest);
    for (const text of begun) {
      receive(pieces.join(''));
      pieces = [text];
    }
  });
  fromBrowser.once('close', end);
  // A browser that dies can cause errors in the pipes. Without these listeners, they would end the game.
  fromBrowser.on('error', end);
  toBrowser.on('error', end);

  const browser = createSession();
  return {
    browser,
    page: createSession,
    close: () => {
      logUnlessBrowserGone(browser.send('Browser.close'));
      end();
    },
  };
};

/**
 * Logs the error when `work` fails, because nobody else awaits it. If the browser is gone, the failure is expected, and isn't
 * logged.
 */
export const logUnlessBrowserGone = async (work: Promise<unknown>): Promise<void> => {
  try {
    await work;
  } catch (error) {
    if (!(error instanceof Error && error.message === 'BROWSER_GONE')) console.warn('[window]', error);
  }
};
