/**
 * Describes the objects with which the page calls the main process, each as a table. An entry of the table describes one function
 * of the object: its kind, channel, arguments and answer. The types of the page's objects and of the main process's handlers are
 * derived from the tables.
 */
import type { MainProcessClient } from '../desktop/page/mainProcessClient.ts';
import type { V1Result } from '../rules/records/server/callResult.ts';
import type { Fields, Shape } from '../rules/valueShapes.ts';

/**
 * Marks an argument that the handler checks itself, because the page could send anything. `Given` is its type for the page, and
 * `Got` its type for the handler.
 */
export interface UncheckedArgument<Given, Got = unknown> {
  readonly [judgedByHandler]: readonly [Given, Got];
}
declare const judgedByHandler: unique symbol;

type GivenOf<Arg> = Arg extends UncheckedArgument<infer Given, infer _Got> ? Given : Arg;
type GotOf<Arg> = Arg extends UncheckedArgument<infer _Given, infer Got> ? Got : Arg;
type AllGiven<Args extends unknown[]> = { [K in keyof Args]: GivenOf<Args[K]> };
type AllGot<Args extends unknown[]> = { [K in keyof Args]: GotOf<Args[K]> };

/** The arguments of a call, with a check for each. `Args` are their types for the page, `Wire` those for the handler. */
interface Takes<Wire extends unknown[], Args extends unknown[] = Wire> {
  readonly checks: readonly Shape<unknown>[];
  readonly wire?: Wire;
  readonly args?: Args;
}

export interface AnswerType<Answer> {
  readonly answer?: Answer;
}

interface Carries<Wire extends unknown[]> {
  readonly carries?: Wire;
}

/**
 * What the check of an argument must find out at least. The fields of a record are trusted, unless the check names them. A check
 * only accepts or refuses the argument: the handler gets it as the page has sent it.
 */
type OuterType<Arg> = Arg extends readonly (infer Item)[] ? readonly OuterType<Item>[] : Arg extends object ? Fields : Arg;
type Checks<Args extends unknown[]> = { [K in keyof Args]-?: Shape<OuterType<Args[K]>> };

export const declareArguments = <Args extends unknown[]>(
  ...checks: Checks<AllGot<Args>>
): Takes<AllGot<Args>, AllGiven<Args>> => ({
  checks,
});
export const noArguments: Takes<[]> = { checks: [] };
export const declareAnswerType = <Answer>(): AnswerType<Answer> => ({});
export const declarePayloadType = <Wire extends unknown[]>(): Carries<Wire> => ({});

type CalledKind = 'request' | 'sync' | 'oneWay';

interface Called<Kind extends CalledKind, Channel extends string, Wire extends unknown[], Answer, Args extends unknown[] = Wire> {
  readonly kind: Kind;
  readonly channel: Channel;
  readonly takes: Takes<Wire, unknown[]>;
  readonly answers: AnswerType<Answer>;
  /** Turns the arguments that the page gives into those that are sent. */
  readonly pack?: (...args: Args) => unknown[];
}

/** Describes a call whose answer the page awaits. */
export const requestChannel = <
  Channel extends string,
  Wire extends unknown[],
  Answer,
  Given extends unknown[] | [],
  Args extends unknown[] = Given,
>(
  channel: Channel,
  args: Takes<Wire, Given>,
  answer: AnswerType<Answer>,
  pack?: (...args: Args) => NoInfer<Given>,
): Called<'request', Channel, Wire, Answer, Args> => ({
  kind: 'request',
  channel,
  takes: args,
  answers: answer,
  ...(pack && { pack }),
});

/** Describes a call that blocks the page's thread until the main process has answered. */
export const synchronousChannel = <Channel extends string, Wire extends unknown[], Answer, Args extends unknown[]>(
  channel: Channel,
  args: Takes<Wire, Args>,
  answer: AnswerType<Answer>,
): Called<'sync', Channel, Wire, Answer, Args> => ({ kind: 'sync', channel, takes: args, answers: answer });

export const oneWayChannel = <Channel extends string, Wire extends unknown[], Args extends unknown[]>(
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

/** Describes a message from the main process to which the page can subscribe. */
export const pushChannel = <Channel extends string, Wire extends unknown[] | [], Payload extends unknown[] | [] = Wire>(
  channel: Channel,
  _payload: Carries<Wire>,
  unpack?: (...wire: NoInfer<Wire>) => Payload,
): Push<Channel, Wire, Payload> => ({ kind: 'push', channel, ...(unpack && { unpack }) });

interface Local<Member> {
  readonly kind: 'local';
  readonly build: (messages: MainProcessClient, version: string) => Member;
}

/** Describes a member of the page's API that is neither a plain call nor a subscription. `build` creates this member. */
export const declareHandwrittenApiFunction = <Member>(build: Local<Member>['build']): Local<Member> => ({ kind: 'local', build });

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
export type ApiMember = AnyCalled | AnyPush | Local<unknown>;
export type ApiTable = Readonly<Record<string, ApiMember>>;

/**
 * The answer to a call to the game server: a promise of a `V1Result` that the page can't read itself. The page passes it to
 * `settle`, with a function for each kind of outcome.
 */
export interface ServerAnswerForSettle<Data> {
  readonly [Symbol.toStringTag]: string;
  readonly [sealed]?: Data;
}
declare const sealed: unique symbol;

// Without the brackets, TypeScript would compare each type of the union `V1Result` by itself.
type PageAnswer<Answer> = [Answer] extends [V1Result<infer Data>] ? ServerAnswerForSettle<Data> : Promise<Answer>;

/** The type of the object that the page gets for one table. */
export type PageApi<Table extends ApiTable> = { readonly [K in keyof Table]: PageMember<Table[K]> };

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

// If these types were written out in `HandlerOf`, members with the same channel would get a union of equal handler types.
type RequestHandler<Wire extends unknown[], Answer> = (...args: Wire) => Answer | Promise<Answer>;
type Handler<Wire extends unknown[], Answer> = (...args: Wire) => Answer;

/** The main process's handlers for one table, by channel. */
export type HandlersOf<Table extends ApiTable> = {
  [M in Extract<Table[keyof Table], { kind: CalledKind }> as M['channel']]: HandlerOf<M>;
};

/** The pushes of one table: what the main process sends on each channel. */
export type PushPayloadsOf<Table extends ApiTable> = {
  [M in Extract<Table[keyof Table], { kind: 'push' }> as M['channel']]: M extends Push<string, infer Wire, infer _Payload>
    ? Wire
    : never;
};
