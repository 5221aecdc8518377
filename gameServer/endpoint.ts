/**
 * How an endpoint is written: a check of the request, and a rule that changes the game and says what came of
 * it. Everything else happens around it: the sender is known, one request runs at a time and in one
 * transaction, a refusal undoes all, a repeated request is answered without being applied again, and what the
 * reply tells of the present is read afresh (`present.ts`).
 */
import type { Reference } from '../reference/reference.ts';
import type { ServerMs } from '../rules/times.ts';
import type { Check } from './checks.ts';
import type { Game } from './game.ts';
import { conflict } from './refusals.ts';
import type { Account, Accounts } from './store/accounts.ts';
import type { PublicCompany } from './store/companies.ts';
import type { Shelf } from './store/shelves.ts';
import type { Tokens } from './transport/tokens.ts';
import type { World } from './world.ts';

export interface WorldTurn {
  /** What all players share. */
  readonly world: World;
  readonly accounts: Accounts;
  /** Of all players who have one. */
  readonly companies: () => readonly PublicCompany[];
  readonly reference: Reference;
  /** Milliseconds since the epoch by the server's clock. */
  readonly now: ServerMs;
  /** The same as records write it. */
  readonly time: string;
  readonly rng: () => number;
  /** An event for every player, sent once the change is stored. */
  announce(type: string, payload: unknown): void;
  /** Signs what a client has to bring back, and reads it. */
  readonly tokens: Pick<Tokens, 'seal' | 'open'>;
}

/** One request of one player, as a rule sees it. */
export interface Turn extends WorldTurn {
  readonly account: Account;
  readonly game: Game;
  /** Empty for a call that only asks. */
  readonly requestId: string;
  /** Takes the money, or refuses with "INSUFFICIENT_FUNDS". Gives the id of the entry in the books. */
  pay(amount: number, reason: string): string;
  /** Adds the amount, or takes it when below 0: the balance may fall below 0 too. */
  book(amount: number, reason: string, txnId?: string): string;
  /** Records that pile up over the years, read one by one: `shelf<Offer>('offers')`. */
  shelf<Kept extends object>(name: string): Shelf<Kept>;
  /** A change that this reply must not show yet. */
  afterReply(change: () => void): void;
}

/** For calls that make sense without a game too. They found one, or end it, by setting `game`. */
export type AccountTurn = Omit<Turn, 'game' | 'requestId'> & { game: Game | null; requestId: string };

export interface Endpoint<Request = never, Reply = unknown> {
  readonly kind: 'mutation' | 'query';
  readonly check: Check<unknown>;
  // A method, so that endpoints with different requests fit into one table.
  rule(turn: AccountTurn, request: unknown): Reply;
  /** Never set: it lets the compiler see that a rule reads only what clients send. */
  readonly reads?: (request: Request) => void;
  readonly repeated: Repeated;
}

/** What a known request id with another body gets: the first answer, a refusal, or an answer of its own. */
type Repeated = 'first answer' | 'refused' | 'applied anew';

/** One file's share of the calls, with an entry for each. */
export type Area<Calls extends { [Name in keyof Calls]: { request: unknown; reply: unknown } }> = {
  readonly [Name in keyof Calls]: Endpoint<Calls[Name]['request'], Calls[Name]['reply']>;
};

const inGame =
  <Request, Reply>(rule: (turn: Turn, request: Request) => Reply) =>
  (turn: AccountTurn, request: Request): Reply => {
    if (!turn.game) throw conflict('NOT_INITIALIZED');
    return rule(turn as Turn, request);
  };

/** Changes the game, once for each request id. */
export const mutation = <Request, Reply>(
  check: Check<Request>,
  rule: (turn: Turn, request: Request) => Reply,
  repeated: Repeated = 'first answer',
): Endpoint<Request, Reply> => ({ kind: 'mutation', check, rule: inGame(rule), repeated });

/** Only asks. What it changes all the same is kept. */
export const query = <Request, Reply>(
  check: Check<Request>,
  rule: (turn: Turn, request: Request) => Reply,
): Endpoint<Request, Reply> => ({ kind: 'query', check, rule: inGame(rule), repeated: 'applied anew' });

/** Only asks, for what is empty as long as there is no game. */
export const listQuery = <Request, Reply>(
  check: Check<Request>,
  empty: Reply,
  rule: (turn: Turn, request: Request) => Reply,
): Endpoint<Request, Reply> => accountQuery(check, (turn, request) => (turn.game ? rule(turn as Turn, request) : empty));

export const accountMutation = <Request, Reply>(
  check: Check<Request>,
  rule: (turn: AccountTurn, request: Request) => Reply,
  repeated: Repeated = 'first answer',
): Endpoint<Request, Reply> => ({ kind: 'mutation', check, rule, repeated });

export const accountQuery = <Request, Reply>(
  check: Check<Request>,
  rule: (turn: AccountTurn, request: Request) => Reply,
): Endpoint<Request, Reply> => ({ kind: 'query', check, rule, repeated: 'applied anew' });
