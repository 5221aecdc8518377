/** Two channels hand a path and a record on to the game server. The main process lets few paths through. */
import { anything, record } from './checks.ts';
import { answers, request, takes, type Unjudged } from './table.ts';

export interface ServerReply {
  /** 403 for a path that was not let through. */
  readonly status: number;
  /** As the server sent it. */
  readonly data: unknown;
}

const takesRoute = takes<[path: Unjudged<string>, fields: object]>(anything, record);
const reply = answers<ServerReply>();

export const postJson = <Args extends unknown[]>(pack: (...args: Args) => [path: string, body: object]) =>
  request('worker:post-json', takesRoute, reply, pack);

export const getJson = <Args extends unknown[]>(pack: (...args: Args) => [path: string, query: object]) =>
  request('worker:get-json', takesRoute, reply, pack);
