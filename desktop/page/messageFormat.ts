/**
 * Describes the JSON messages between page and main process. Each connection begins with the page's
 * `MessageBatchFromPage`. Then both sides send numbered messages, and a number alone confirms all messages up to it.
 */

/**
 * The messages that the main process might not have received yet. Each blocking call contains them, too, so that it is never
 * handled before them.
 */
export interface MessageBatchFromPage {
  /** A random id, which is new at every load of the page. */
  readonly page: string;
  /** Number of the newest message that the page has got. */
  readonly got: number;
  readonly messages: readonly MessageFromPage[];
  readonly call?: BlockingCall;
}

export type MessageFromPage = readonly [number: number, kind: 'request' | 'oneWay', channel: string, ...packed: PackedArguments];
/**
 * `count` numbers the calls. By this number, the main process recognises a call that the browser has repeated after a lost
 * connection.
 */
export type BlockingCall = readonly [count: number, channel: string, ...packed: PackedArguments];

export interface BlockingCallReply {
  /** Number of the newest message that the main process has got. */
  readonly got: number;
  readonly value?: unknown;
  readonly error?: string;
}

export type MessageFromMainProcess = Push | Answer;
type Push = readonly [number: number, channel: string, ...packed: PackedArguments];
type Answer = readonly [number: number, request: number, value?: unknown, error?: string];

export const isRequestAnswer = (message: MessageFromMainProcess): message is Answer => typeof message[1] === 'number';

type PackedArguments = readonly [args: readonly unknown[], missing?: readonly number[]];

/** JSON has no `undefined`, so the positions of undefined arguments are sent, too. */
export const packArguments = (args: readonly unknown[]): PackedArguments =>
  args.includes(undefined) ? [args, args.flatMap((arg, place) => (arg === undefined ? [place] : []))] : [args];

export const unpackArguments = (args: readonly unknown[], missing?: readonly number[]): readonly unknown[] =>
  missing ? args.map((arg, place) => (missing.includes(place) ? undefined : arg)) : args;

const isPacked = (args: unknown, missing: unknown) => Array.isArray(args) && (missing === undefined || Array.isArray(missing));

export const isMessageFromPage = (value: unknown): value is MessageFromPage =>
  Array.isArray(value) &&
  Number.isSafeInteger(value[0]) &&
  (value[1] === 'request' || value[1] === 'oneWay') &&
  typeof value[2] === 'string' &&
  isPacked(value[3], value[4]);

const isBlockingCall = (value: unknown): value is BlockingCall =>
  Array.isArray(value) && Number.isSafeInteger(value[0]) && typeof value[1] === 'string' && isPacked(value[2], value[3]);

export const isMessageBatchFromPage = (value: unknown): value is MessageBatchFromPage => {
  if (typeof value !== 'object' || value === null) return false;
  const { page, got, messages, call } = value as Partial<Record<keyof MessageBatchFromPage, unknown>>;
  return (
    typeof page === 'string' &&
    Number.isSafeInteger(got) &&
    Array.isArray(messages) &&
    messages.every(isMessageFromPage) &&
    (call === undefined || isBlockingCall(call))
  );
};
