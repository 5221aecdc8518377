/** The main process's side of the connection to the page of one window. */

import {
  type BlockingCall,
  type BlockingCallReply,
  isMessageBatchFromPage,
  isMessageFromPage,
  type MessageBatchFromPage,
  type MessageFromPage,
  packArguments,
  unpackArguments,
} from './page/messageFormat.ts';
import { createInbox, createOutbox } from './page/numberedMessages.ts';

/** A two-way connection for text messages: a WebSocket, or a pair of functions in a test. */
export interface TextConnection {
  send(text: string): void;
  close(): void;
  onText(listener: (text: string) => void): void;
  onClose(listener: () => void): void;
}

export interface IncomingPageCall {
  readonly kind: 'request' | 'sync' | 'oneWay';
  readonly channel: string;
  readonly args: readonly unknown[];
}

export interface PageMessenger {
  attachLine(line: TextConnection): void;
  /** Takes the body of a blocking request, and returns the body of the reply. */
  answerSync(body: string): string;
  /** Sends a message to the page. Returns false when too many messages already wait for a page that isn't connected. */
  push(channel: string, payload: readonly unknown[]): boolean;
  /** Ends the exchange: from now on messages are neither handled nor sent. */
  close(): void;
}

// How many messages can wait for a page without a connection: two minutes of telemetry. If there are more, the page counts as
// gone.
const keptWithoutLine = 6000;

/** The state of the connection since the page was loaded. Each reload begins with a new state. */
interface Load {
  readonly inbox: ReturnType<typeof createInbox>;
  readonly outbox: ReturnType<typeof createOutbox>;
  line?: TextConnection;
  /** The number of the newest connection since the page was loaded. */
  newestLine: number;
  blockingCalls: number;
  lastReply: string;
}

export const createPageMessenger = (onCall: (call: IncomingPageCall) => unknown): PageMessenger => {
  const loads = new Map<string, Load>();
  const lines = new Set<TextConnection>();
  let attachedLines = 0;
  let current: Load | undefined;
  let closed = false;

  const loadOf = (page: string): Load => {
    const known = loads.get(page);
    if (known) return known;
    if (current) {
      // The previous page is gone. Confirming all messages to it deletes those that still wait.
      current.outbox.confirm(Number.MAX_SAFE_INTEGER);
      current.lastReply = '';
    }
    const load: Load = { inbox: createInbox(), outbox: createOutbox(), newestLine: 0, blockingCalls: 0, lastReply: '' };
    loads.set(page, load);
    current = load;
    return load;
  };

  const post = (load: Load, ...parts: readonly unknown[]) => {
    if (closed || load !== current) return;
    const { text } = load.outbox.add(...parts);
    load.line?.send(text);
  };

  const answer = async (load: Load, request: number, call: IncomingPageCall) => {
    try {
      const value = await onCall(call);
      // `undefined` is left out, because JSON would turn it into null.
      post(load, request, ...(value === undefined ? [] : [value]));
    } catch (error) {
      post(load, request, null, errorText(error));
    }
  };

  const obey = async (call: IncomingPageCall) => {
    try {
      await onCall(call);
    } catch (error) {
      console.error(`${call.channel} failed:`, error);
    }
  };

  const handle = (load: Load, [number, kind, channel, args, missing]: MessageFromPage) => {
    if (closed || !load.inbox.take(number)) return;
    const call: IncomingPageCall = { kind, channel, args: unpackArguments(args, missing) };
    if (kind === 'request') answer(load, number, call);
    else obey(call);
  };

  const catchUp = (batch: MessageBatchFromPage): Load => {
    const load = loadOf(batch.page);
    load.outbox.confirm(batch.got);
    for (const message of batch.messages) handle(load, message);
    return load;
  };

  const replyTo = ([, channel, args, missing]: BlockingCall, got: number): string => {
    try {
      if (closed) throw new Error('WINDOW_CLOSED');
      const value = onCall({ kind: 'sync', channel, args: unpackArguments(args, missing) });
      return writeReply({ got, value });
    } catch (error) {
      return writeReply({ got, error: errorText(error) });
    }
  };

  return {
    attachLine: (line) => {
      if (closed) {
        line.close();
        return;
      }
      let load: Load | undefined;
      attachedLines += 1;
      const lineNumber = attachedLines;
      lines.add(line);
      line.onClose(() => {
        lines.delete(line);
        if (load?.line === line) delete load.line;
      });
      line.onText((text) => {
        if (closed) return;
        const message = parse(text);
        if (load && isMessageFromPage(message)) {
          handle(load, message);
          if (load.inbox.isConfirmationDue(text.length)) line.send(String(load.inbox.last));
        } else if (load && Number.isSafeInteger(message)) {
          load.outbox.confirm(Number(message));
        } else if (!load && isMessageBatchFromPage(message)) {
          load = catchUp(message);
          // If a newer connection is in use already, this one is ignored: the first text of a lost connection can arrive late.
          if (lineNumber < load.newestLine) return;
          load.newestLine = lineNumber;
          load.line = line;
          line.send(String(load.inbox.last));
          for (const waiting of load.outbox.unconfirmed) line.send(waiting);
        } else {
          reportNonsense();
        }
      });
    },

    answerSync: (body) => {
      const batch = parse(body);
      if (!isMessageBatchFromPage(batch)) {
        reportNonsense();
        return writeReply({ got: 0, error: 'MESSAGE_MALFORMED' });
      }
      const load = catchUp(batch);
      if (!batch.call) return writeReply({ got: load.inbox.last });
      // If the browser has repeated a call by itself, because the connection broke before the reply, the last reply is sent
      // again.
      if (batch.call[0] > load.blockingCalls) {
        load.blockingCalls = batch.call[0];
        load.lastReply = replyTo(batch.call, load.inbox.last);
      }
      return load.lastReply;
    },

    push: (channel, payload) => {
      // If no page has loaded yet, there is nothing to send: a page that loads asks for what it needs.
      if (!current) return true;
      if (!current.line && current.outbox.unconfirmed.length >= keptWithoutLine) return false;
      post(current, channel, ...packArguments(payload));
      return true;
    },

    close: () => {
      closed = true;
      for (const line of lines) line.close();
    },
  };
};

const writeReply = (reply: BlockingCallReply): string => JSON.stringify(reply);

const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    // If the text isn't JSON, the result is `undefined`, which the callers reject like any malformed message.
    return undefined;
  }
};

const reportNonsense = () => console.warn('[messages] A text of the page was no message and is dropped.');
