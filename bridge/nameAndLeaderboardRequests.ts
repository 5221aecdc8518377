/** Describes the requests about names and the leaderboard. The main process allows the page to send only these directly. */
import { anyObject, anything } from '../rules/valueShapes.ts';
import { declareAnswerType, declareArguments, requestChannel, type UncheckedArgument } from './channelDeclarations.ts';

export interface ServerReply {
  /** The HTTP status. It is 403 when the main process doesn't allow the page to use this path. */
  readonly status: number;
  /** The parsed body of the server's reply, unchecked. */
  readonly data: unknown;
}

const takesRoute = declareArguments<[path: UncheckedArgument<string>, fields: object]>(anything, anyObject);
const reply = declareAnswerType<ServerReply>();

export const declarePostRequestToServer = <Args extends unknown[]>(pack: (...args: Args) => [path: string, body: object]) =>
  requestChannel('worker:post-json', takesRoute, reply, pack);

export const declareGetRequestToServer = <Args extends unknown[]>(pack: (...args: Args) => [path: string, query: object]) =>
  requestChannel('worker:get-json', takesRoute, reply, pack);
