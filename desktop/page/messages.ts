/** The page's end of the messages between window and main process. */
import { createInbox, createOutbox } from './numbered.ts';
import { type BlockingReply, isAnswer, type MainMessage, packArguments, unpackArguments } from './wire.ts';

export interface PageMessages {
  /** Fails with an error that carries the main process's error text. */
  request(channel: string, args: readonly unknown[]): Promise<unknown>;
  /** Holds the page's thread until the main process has answered. */
  sync(channel: string, args: readonly unknown[]): unknown;
  send(channel: string, args: readonly unknown[]): void;
  /** The returned function removes exactly this listener. */
  on(channel: string, listener: (...payload: unknown[]) => void): () => void;
}

export interface FlushablePageMessages extends PageMessages {
  /** Holds the page's thread until the main process has got every message sent so far. */
  flush(): void;
}

/** A way to the main process. */
export interface PageCarrier {
  /** Opens a line for texts, which may take a while, and opens it again whenever it was lost. */
  openLine(line: LineListener): void;
  /** Holds the page's thread until the reply is there. */
  call(body: string): string;
}

export interface LineListener {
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

export const createPageMessages = (carrier: PageCarrier): FlushablePageMessages => {
  const page = crypto.randomUUID();
  const outbox = createOutbox();
  const inbox = createInbox();
  const openRequests = new Map<number, OpenRequest>();
  const subscriptions = new Map<string, readonly Subscription[]>();
  let sendOnLine: ((text: string) => void) | undefined;
  let blockingCalls = 0;

  // Put together from texts that stand already: a large message is turned into JSON only once.
  const report = (call = '') =>
    `{"page":"${page}","got":${inbox.last},"messages":[${outbox.unconfirmed.join()}]${call && `,"call":${call}`}}`;

  const post = (kind: 'request' | 'oneWay', channel: string, args: readonly unknown[]): number => {
    const { number, text } = outbox.add(kind, channel, ...packArguments(args));
    sendOnLine?.(text);
    return number;
  };

  const callBlocking = (call?: string): unknown => {
    const reply = JSON.parse(carrier.call(report(call))) as BlockingReply;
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

  carrier.openLine({
    opened: (send) => {
      sendOnLine = send;
      send(report());
    },
    lost: () => {
      sendOnLine = undefined;
    },
    received: (text) => {
      const message = JSON.parse(text) as MainMessage | number;
      if (typeof message === 'number') {
        outbox.confirm(message);
        return;
      }
      if (!inbox.take(message[0])) return;
      if (inbox.isConfirmationDue(text.length)) sendOnLine?.(String(inbox.last));
      if (isAnswer(message)) settle(message[1], message[2], message[3]);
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
      // A new list each time: the old one may be in the middle of an announcement.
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
