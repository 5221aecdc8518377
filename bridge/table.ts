/**
 * The words in which a bridge object is written down. One entry says everything about a member: its
 * kind, its channel, its arguments and its answer. The page's object and the type of the main
 * process's handlers are both derived from it.
 */
import type { PageMessages } from '../desktop/page/messages.ts';
import type { V1Result } from '../rules/records/server/result.ts';
import type { Check } from './checks.ts';

/**
 * Says of an argument that nothing vouches for what the page gives: the handler gets it as `Got` and
 * judges it. Of all other arguments the check has seen the kind, and a record's fields are taken on trust.
 */
export interface Unjudged<Given, Got = unknown> {
  readonly [judgedByHandler]: readonly [Given, Got];
}
declare const judgedByHandler: unique symbol;

type GivenOf<Arg> = Arg extends Unjudged<infer Given, infer _Got> ? Given : Arg;
type GotOf<Arg> = Arg extends Unjudged<infer _Given, infer Got> ? Got : Arg;
type AllGiven<Args extends unknown[]> = { [K in keyof Args]: GivenOf<Args[K]> };
type AllGot<Args extends unknown[]> = { [K in keyof Args]: GotOf<Args[K]> };

/** The arguments as the handler gets them and as the page gives them, with a check for each. */
interface Takes<Wire extends unknown[], Args extends unknown[] = Wire> {
  readonly checks: readonly Check<unknown>[];
  readonly wire?: Wire;
  readonly args?: Args;
}

export interface Answers<Answer> {
  readonly answer?: Answer;
}

interface Carries<Wire extends unknown[]> {
  readonly carries?: Wire;
}

type Checks<Args extends unknown[]> = { [K in keyof Args]-?: Check<Exclude<Args[K], undefined>> };

export const takes = <Args extends unknown[]>(...checks: Checks<AllGot<Args>>): Takes<AllGot<Args>, AllGiven<Args>> => ({
  checks,
});
export const none: Takes<[]> = { checks: [] };
export const answers = <Answer>(): Answers<Answer> => ({});
export const carries = <Wire extends unknown[]>(): Carries<Wire> => ({});

type CalledKind = 'request' | 'sync' | 'oneWay';

interface Called<Kind extends CalledKind, Channel extends string, Wire extends unknown[], Answer, Args extends unknown[] = Wire> {
  readonly kind: Kind;
  readonly channel: Channel;
  readonly takes: Takes<Wire, unknown[]>;
  readonly answers: Answers<Answer>;
  /** Turns the member's own arguments into those that travel. */
  readonly pack?: (...args: Args) => unknown[];
}

/** The page awaits the answer. */
export const request = <
  Channel extends string,
  Wire extends unknown[],
  Answer,
  Given extends unknown[] | [],
  Args extends unknown[] = Given,
>(
  channel: Channel,
  args: Takes<Wire, Given>,
  answer: Answers<Answer>,
  pack?: (...args: Args) => NoInfer<Given>,
): Called<'request', Channel, Wire, Answer, Args> => ({
  kind: 'request',
  channel,
  takes: args,
  answers: answer,
  ...(pack && { pack }),
});

/** The page's thread stands still until the main process has answered. */
export const sync = <Channel extends string, Wire extends unknown[], Answer, Args extends unknown[]>(
  channel: Channel,
  args: Takes<Wire, Args>,
  answer: Answers<Answer>,
): Called<'sync', Channel, Wire, Answer, Args> => ({ kind: 'sync', channel, takes: args, answers: answer });

export const oneWay = <Channel extends string, Wire extends unknown[], Args extends unknown[]>(
  channel: Channel,
  args: Takes<Wire, Args>,
): Called<'oneWay', Channel, Wire, void, Args> => ({ kind: 'oneWay', channel, takes: args, answers: {} });

interface Push<Channel extends string, Wire extends unknown[], Payload extends unknown[] = Wire> {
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

interface Local<Member> {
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

/**
 * What becomes of a call to the game server. The page can't look at it: `settle` alone opens it, and has whoever asks say
 * what follows from each end. While the program runs it is the promise of the `V1Result`.
 */
export interface SealedAnswer<Data> {
  readonly [Symbol.toStringTag]: string;
  readonly [sealed]?: Data;
}
declare const sealed: unique symbol;

// Not for each kind of result, but for all together.
type PageAnswer<Answer> = [Answer] extends [V1Result<infer Data>] ? SealedAnswer<Data> : Promise<Answer>;

/** What the page finds on its global scope for one table. */
export type PageObject<Table extends ObjectTable> = { readonly [K in keyof Table]: PageMember<Table[K]> };

type PageMember<M> =
  M extends Called<'request', string, infer _W, infer Answer, infer Args>
    ? (...args: Args) => PageAnswer<Answer>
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
  M extends Called<'request', string, infer Wire, infer Answer, infer _Args>
    ? RequestHandler<Wire, Answer>
    : M extends Called<'sync' | 'oneWay', string, infer Wire, infer Answer, infer _Args>
      ? Handler<Wire, Answer>
      : never;

// Named, so that members which share a channel have one and the same type of handler, not a union of equals.
type RequestHandler<Wire extends unknown[], Answer> = (...args: Wire) => Answer | Promise<Answer>;
type Handler<Wire extends unknown[], Answer> = (...args: Wire) => Answer;

/** The main process's side of one table, keyed by channel. */
export type HandlersOf<Table extends ObjectTable> = {
  [M in Extract<Table[keyof Table], { kind: CalledKind }> as M['channel']]: HandlerOf<M>;
};

/** The pushes of one table: what the main process sends on each channel. */
export type PushesOf<Table extends ObjectTable> = {
  [M in Extract<Table[keyof Table], { kind: 'push' }> as M['channel']]: M extends Push<string, infer Wire, infer _Payload>
    ? Wire
    : never;
};
