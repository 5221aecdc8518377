/**
 * The page's side of the connection to the main process: sends the page's messages, and passes those from the main process on to
 * the page.
 */

import {
  type BlockingCallReply,
  isRequestAnswer,
  type MessageFromMainProcess,
  packArguments,
  unpackArguments,
} from './messageFormat.ts';
import { createInbox, createOutbox } from './numberedMessages.ts';

export interface MainProcessClient {
  /** Returns the main process's answer. If the main process throws an error, the promise fails with the same error text. */
  request(channel: string, args: readonly unknown[]): Promise<unknown>;
  /** Blocks the page's thread until the main process has answered. */
  sync(channel: string, args: readonly unknown[]): unknown;
  send(channel: string, args: readonly unknown[]): void;
  /** Returns the function that ends this subscription only, even if the same listener was added twice. */
  on(channel: string, listener: (...payload: unknown[]) => void): () => void;
}

export interface FlushableMainProcessClient extends MainProcessClient {
  /** Blocks the page's thread until the main process has got every message sent so far. */
  flush(): void;
}

/** How the page's messages reach the main process. */
export interface PageConnection {
  /** Begins to open a connection for text messages, and opens it again whenever it is lost. */
  openLine(listener: ConnectionListener): void;
  /** Blocks the page's thread until the reply is there. */
  call(body: string): string;
}

export interface ConnectionListener {
  opened(send: (text: string) => void): void;
  received(text: string): void;
  lost(): void;
}

interface OpenRequest {
  readonly resolve: (answer: unknown) => void;
  readonly reject: (error: Error) => void;
}

interface Subscription {
  readonly listener: (...payload: unknown[]) => void;
}

export const createMainProcessClient = (connection: PageConnection): FlushableMainProcessClient => {
  const page = crypto.randomUUID();
  const outbox = createOutbox();
  const inbox = createInbox();
  const openRequests = new Map<number, OpenRequest>();
  const subscriptions = new Map<string, readonly Subscription[]>();
  let sendOnLine: ((text: string) => void) | undefined;
  let blockingCalls = 0;

  // Joins strings that are JSON already, so that a large message is converted to JSON only once.
  const writeBatch = (call = '') =>
    `{"page":"${page}","got":${inbox.last},"messages":[${outbox.unconfirmed.join()}]${call && `,"call":${call}`}}`;

  const post = (kind: 'request' | 'oneWay', channel: string, args: readonly unknown[]): number => {
    const { number, text } = outbox.add(kind, channel, ...packArguments(args));
    sendOnLine?.(text);
    return number;
  };

  const callBlocking = (call?: string): unknown => {
    const reply = JSON.parse(connection.call(writeBatch(call))) as BlockingCallReply;
    outbox.confirm(reply.got);
    if (reply.error !== undefined) throw new Error(reply.error);
    return reply.value;
  };

  const settle = (request: number, answer: unknown, error?: string) => {
    const open = openRequests.get(request);
    openRequests.delete(request);
    if (error === undefined) open?.resolve(answer);
    else open?.reject(new Error(error));
  };

  const announce = (channel: string, payload: readonly unknown[]) => {
    for (const { listener } of subscriptions.get(channel) ?? []) {
      try {
        listener(...payload);
      } catch (error) {
        console.error(error);
      }
    }
  };

  connection.openLine({
    opened: (send) => {
      sendOnLine = send;
      send(writeBatch());
    },
    lost: () => {
      sendOnLine = undefined;
    },
    received: (text) => {
      const message = JSON.parse(text) as MessageFromMainProcess | number;
      if (typeof message === 'number') {
        outbox.confirm(message);
        return;
      }
      if (!inbox.take(message[0])) return;
      if (inbox.isConfirmationDue(text.length)) sendOnLine?.(String(inbox.last));
      if (isRequestAnswer(message)) settle(message[1], message[2], message[3]);
      else announce(message[1], unpackArguments(message[2], message[3]));
    },
  });

  return {
    request: (channel, args) =>
      new Promise((resolve, reject) => {
        openRequests.set(post('request', channel, args), { resolve, reject });
      }),
    sync: (channel, args) => {
      blockingCalls += 1;
      return callBlocking(JSON.stringify([blockingCalls, channel, ...packArguments(args)]));
    },
    send: (channel, args) => {
      post('oneWay', channel, args);
    },
    on: (channel, listener) => {
      // The list is copied and not changed, because `announce` might be in the middle of a loop over it.
      const subscription = { listener };
      subscriptions.set(channel, [...(subscriptions.get(channel) ?? []), subscription]);
      return () => {
        subscriptions.set(
          channel,
          (subscriptions.get(channel) ?? []).filter((other) => other !== subscription),
        );
      };
    },
    flush: () => {
      if (outbox.unconfirmed.length > 0) callBlocking();
    },
  };
};
