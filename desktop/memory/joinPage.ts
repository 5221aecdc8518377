/** Joins the two ends of the messages in memory, as a window and its page would. */
import type { PageLink } from '../messages/pageLink.ts';
import { createPageMessages, type FlushablePageMessages } from '../page/messages.ts';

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
