/** Joins the two ends of the messages in memory, as a window and its page would. */
import { createPageMessages, type FlushablePageMessages } from '../page/messages.ts';
import type { PageLink } from '../pageLink.ts';

export const joinPage = (link: PageLink): FlushablePageMessages =>
  createPageMessages({
    openLine: (page) => {
      link.attachLine({
        send: (text) => queueMicrotask(() => page.received(text)),
        close: () => page.lost(),
        onText: (listener) => queueMicrotask(() => page.opened((text) => queueMicrotask(() => listener(text)))),
        // It lasts as long as the link.
        onClose: () => undefined,
      });
    },
    call: link.answerSync,
  });
