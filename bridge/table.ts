/**
 * The words in which a bridge object is written down. One entry says everything about a member: its
 * kind, its channel, its arguments and its answer. The page's object and the type of the main
 * process's handlers are both derived from it.
 */
import type { PageMessages } from '../desktop/page/messages.ts';
import type { Check } from './checks.ts';

/** The arguments as they travel, each with its check. */
export interface Takes<Args extends unknown[]> {
  readonly checks: readonly Check<unknown>[];
  readonly args?: Args;
}

export interface Answers<Answer> {
  readonly answer?: Answer;
}

export interface Carries<Wire extends unknown[]> {
  readonly carries?: Wire;
}

type Checks<Args extends unknown[]> = { [K in keyof Args]-?: Check<Exclude<Args[K], undefined>> };

export const takes = <Args extends unknown[]>(...checks: Checks<Args>): Takes<Args> => ({ checks });
export const none: Takes<[]> = { checks: [] };
export const answers = <Answer>(): Answers<Answer> => ({});
export const carries = <Wire extends unknown[]>(): Carries<Wire> => ({});

type CalledKind = 'request' | 'sync' | 'oneWay';

export interface Called<
  Kind extends CalledKind,
  Channel extends string,
  Wire extends unknown[],
  Answer,
  Args extends unknown[] = Wire,
> {
  readonly kind: Kind;
  readonly channel: Channel;
  readonly takes: Takes<Wire>;
  readonly answers: Answers<Answer>;
  /** Turns the member's own arguments into those that travel. */
  readonly pack?: (...args: Args) => Wire;
}

/** The page awaits the answer. */
export const request = <Channel extends string, Wire extends unknown[] | [], Answer, Args extends unknown[] = Wire>(
  channel: Channel,
  args: Takes<Wire>,
  answer: Answers<Answer>,
  pack?: (...args: Args) => NoInfer<Wire>,
): Called<'request', Channel, Wire, Answer, Args> => ({
  kind: 'request',
  channel,
  takes: args,
  answers: answer,
  ...(pack && { pack }),
});

/** The page's thread stands still until the main process has answered. */
export const sync = <Channel extends string, Wire extends unknown[], Answer>(
  channel: Channel,
  args: Takes<Wire>,
  answer: Answers<Answer>,
): Called<'sync', Channel, Wire, Answer> => ({ kind: 'sync', channel, takes: args, answers: answer });

export const oneWay = <Channel extends string, Wire extends unknown[]>(
  channel: Channel,
  args: Takes<Wire>,
): Called<'oneWay', Channel, Wire, void> => ({ kind: 'oneWay', channel, takes: args, answers: {} });

export interface Push<Channel extends string, Wire extends unknown[], Payload extends unknown[] = Wire> {
  readonly kind: 'push';
  readonly channel: Channel;
  readonly carries?: Wire;
  /** Turns what the main process sent into what the page's callback gets. */
  readonly unpack?: (...wire: Wire) => Payload;
}

/** The main process speaks, the page subscribes. */
export const push = <Channel extends string, Wire extends unknown[] | [], Payload extends unknown[] | [] = Wire>(
  channel: Channel,
  _payload: Carries<Wire>,
  unpack?: (...wire: NoInfer<Wire>) => Payload,
): Push<Channel, Wire, Payload> => ({ kind: 'push', channel, ...(unpack && { unpack }) });

export interface Local<Member> {
  readonly kind: 'local';
  readonly build: (messages: PageMessages, version: string) => Member;
}

/** Answered inside the bridge, or made of more than one message. */
export const local = <Member>(build: Local<Member>['build']): Local<Member> => ({ kind: 'local', build });

interface AnyCalled {
  readonly kind: CalledKind;
  readonly channel: string;
  readonly takes: Takes<unknown[]>;
  readonly pack?: (...args: never[]) => unknown[];
}
interface AnyPush {
  readonly kind: 'push';
  readonly channel: string;
  readonly unpack?: (...wire: never[]) => unknown[];
}
export type AnyMember = AnyCalled | AnyPush | Local<unknown>;
export type ObjectTable = Readonly<Record<string, AnyMember>>;

/** What the page finds on its global scope for one table. */
export type PageObject<Table extends ObjectTable> = { readonly [K in keyof Table]: PageMember<Table[K]> };

type PageMember<M> =
  M extends Called<'request', string, infer _W, infer Answer, infer Args>
    ? (...args: Args) => Promise<Answer>
    : M extends Called<'sync', string, infer _W, infer Answer, infer Args>
      ? (...args: Args) => Answer
      : M extends Called<'oneWay', string, infer _W, infer _A, infer Args>
        ? (...args: Args) => void
        : M extends Push<string, infer _W, infer Payload>
          ? (callback: (...payload: Payload) => void) => () => void
          : M extends Local<infer Member>
            ? Member
            : never;

type HandlerOf<M> =
  M extends Called<'request', string, infer Wire, infer Answer, infer _P>
    ? (...args: Wire) => Answer | Promise<Answer>
    : M extends Called<'sync', string, infer Wire, infer Answer, infer _P>
      ? (...args: Wire) => Answer
      : M extends Called<'oneWay', string, infer Wire, infer _A, infer _P>
        ? (...args: Wire) => void
        : never;

/** The main process's side of one table, keyed by channel. */
export type HandlersOf<Table extends ObjectTable> = {
  [K in keyof Table as Table[K] extends { kind: CalledKind; channel: infer C extends string } ? C : never]: HandlerOf<Table[K]>;
};

/** The pushes of one table: what the main process sends on each channel. */
export type PushesOf<Table extends ObjectTable> = {
  [K in keyof Table as Table[K] extends { kind: 'push'; channel: infer C extends string } ? C : never]: Table[K] extends Push<
    string,
    infer Wire,
    infer _P
  >
    ? Wire
    : never;
};
