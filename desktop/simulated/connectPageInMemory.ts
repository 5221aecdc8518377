/** Connects a page's messages with the main process in memory, without a window. */
import { createMainProcessClient, type FlushableMainProcessClient } from '../page/mainProcessClient.ts';
import type { PageMessenger } from '../pageMessenger.ts';

export const connectPageInMemory = (link: PageMessenger): FlushableMainProcessClient =>
  createMainProcessClient({
    openLine: (page) => {
      link.attachLine({
        send: (text) => queueMicrotask(() => page.received(text)),
        close: () => page.lost(),
        onText: (listener) => queueMicrotask(() => page.opened((text) => queueMicrotask(() => listener(text)))),
        // The listener is never called, because a connection in memory can't break.
        onClose: () => undefined,
      });
    },
    call: link.answerSync,
  });
