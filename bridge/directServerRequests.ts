/** Sends the page's requests to the game server. The main process allows only a few paths. */
import { anything, record } from './checks.ts';
import { answersWith, request, takesArguments, type UncheckedArgument } from './table.ts';

export interface ServerReply {
  /** The HTTP status. It is 403 when the main process doesn't allow the page to use this path. */
  readonly status: number;
  /** The parsed body of the server's reply, unchecked. */
  readonly data: unknown;
}

const takesRoute = takesArguments<[path: UncheckedArgument<string>, fields: object]>(anything, record);
const reply = answersWith<ServerReply>();

export const postJson = <Args extends unknown[]>(pack: (...args: Args) => [path: string, body: object]) =>
  request('worker:post-json', takesRoute, reply, pack);

export const getJson = <Args extends unknown[]>(pack: (...args: Args) => [path: string, query: object]) =>
  request('worker:get-json', takesRoute, reply, pack);
