/** The main process's end of the messages of one window, whatever carries them. */
import { createInbox, createOutbox } from './page/numbered.ts';
import {
  type BlockingCall,
  type BlockingReply,
  isPageMessage,
  isReport,
  type PageMessage,
  packArguments,
  type Report,
  unpackArguments,
} from './page/wire.ts';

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
  /** False when it is lost, since the page doesn't take what waits for it. */
  push(channel: string, payload: readonly unknown[]): boolean;
  /** From here on nothing arrives and nothing leaves. */
  close(): void;
}

// Two minutes of telemetry: a page that stays away for longer has gone.
const keptWithoutLine = 6000;

/** One load of the page. */
interface Load {
  readonly inbox: ReturnType<typeof createInbox>;
  readonly outbox: ReturnType<typeof createOutbox>;
  line?: TextLine;
  /** Which of all attached lines was its newest. */
  newestLine: number;
  blockingCalls: number;
  lastReply: string;
}

export const createPageLink = (onCall: (call: LinkCall) => unknown): PageLink => {
  const loads = new Map<string, Load>();
  const lines = new Set<TextLine>();
  let attachedLines = 0;
  let current: Load | undefined;
  let closed = false;

  const loadOf = (page: string): Load => {
    const known = loads.get(page);
    if (known) return known;
    if (current) {
      // Nobody waits for its answers any more.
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

  const answer = async (load: Load, request: number, call: LinkCall) => {
    try {
      const value = await onCall(call);
      // A list can't end in undefined: JSON would make null of it.
      post(load, request, ...(value === undefined ? [] : [value]));
    } catch (error) {
      post(load, request, null, errorText(error));
    }
  };

  const obey = async (call: LinkCall) => {
    try {
      await onCall(call);
    } catch (error) {
      console.error(`${call.channel} failed:`, error);
    }
  };

  const handle = (load: Load, [number, kind, channel, args, missing]: PageMessage) => {
    if (closed || !load.inbox.take(number)) return;
    const call: LinkCall = { kind, channel, args: unpackArguments(args, missing) };
    if (kind === 'request') answer(load, number, call);
    else obey(call);
  };

  const catchUp = (report: Report): Load => {
    const load = loadOf(report.page);
    load.outbox.confirm(report.got);
    for (const message of report.messages) handle(load, message);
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
        if (load && isPageMessage(message)) {
          handle(load, message);
          if (load.inbox.isConfirmationDue(text.length)) line.send(String(load.inbox.last));
        } else if (load && Number.isSafeInteger(message)) {
          load.outbox.confirm(Number(message));
        } else if (!load && isReport(message)) {
          load = catchUp(message);
          // The first words of a lost line can arrive after those of its successor.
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
      const report = parse(body);
      if (!isReport(report)) {
        reportNonsense();
        return writeReply({ got: 0, error: 'MESSAGE_MALFORMED' });
      }
      const load = catchUp(report);
      if (!report.call) return writeReply({ got: load.inbox.last });
      // The browser repeats a call by itself when its connection broke before the reply.
      if (report.call[0] > load.blockingCalls) {
        load.blockingCalls = report.call[0];
        load.lastReply = replyTo(report.call, load.inbox.last);
      }
      return load.lastReply;
    },

    push: (channel, payload) => {
      // Nobody is there yet: a page asks for what it needs.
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

const writeReply = (reply: BlockingReply): string => JSON.stringify(reply);

const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    // Judged by the caller like every other text that is no message.
    return undefined;
  }
};

const reportNonsense = () => console.warn('[messages] A text of the page was no message and is dropped.');
