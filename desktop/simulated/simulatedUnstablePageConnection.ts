/** Connects a page with the main process over a connection that a test can delay, break and open again. */
import { type ConnectionListener, createMainProcessClient } from '../page/mainProcessClient.ts';
import type { PageMessenger } from '../pageMessenger.ts';

export const createSimulatedUnstablePageConnection = (link: PageMessenger, random: () => number) => {
  const queues: (() => void)[][] = [];
  const traffic = { characters: 0 };
  let page: ConnectionListener | undefined;
  let breakLine: (() => void) | undefined;

  const open = () => {
    if (breakLine) return;
    const toMain: (() => void)[] = [];
    const toPage: (() => void)[] = [];
    queues.push(toMain, toPage);
    let hear = (_text: string): void => undefined;
    let hearEnd = (): void => undefined;
    link.attachLine({
      send: (text) => {
        traffic.characters += text.length;
        toPage.push(() => page?.received(text));
      },
      close: () => undefined,
      onText: (listener) => {
        hear = listener;
      },
      onClose: (listener) => {
        hearEnd = listener;
      },
    });
    const breakThis = () => {
      breakLine = undefined;
      toPage.length = 0;
      // Loses some of the messages that are on their way to the main process. The others still arrive, perhaps only after the
      // next connection has opened.
      toMain.length = Math.floor(random() * (toMain.length + 1));
      toMain.push(() => hearEnd());
      page?.lost();
    };
    breakLine = breakThis;
    page?.opened((text) => {
      if (breakLine !== breakThis) throw new Error('sent on a lost line');
      traffic.characters += text.length;
      toMain.push(() => hear(text));
    });
  };

  /** Delivers one message. Returns false when none is on its way. */
  const deliver = (): boolean => {
    const busy = queues.filter((queue) => queue.length > 0);
    busy[Math.floor(random() * busy.length)]?.shift()?.();
    return busy.length > 0;
  };

  const messages = createMainProcessClient({
    openLine: (listener) => {
      page = listener;
    },
    call: (body) => {
      traffic.characters += body.length;
      // Sometimes delivers the call twice, because a browser repeats a call whose connection broke before the reply.
      if (random() < 0.2) link.answerSync(body);
      return link.answerSync(body);
    },
  });
  return { messages, open, deliver, traffic, breakLine: () => breakLine?.() };
};
