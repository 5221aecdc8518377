/**
 * Defines what an endpoint is: the fields of its request, and a rule that changes the game and returns the reply. Other files do
 * the rest. `transport/requestRouter.ts` identifies the sender. `requestTurns.ts` runs the requests one at a time, each in one
 * transaction, so that a refused request changes nothing. `transport/v1RequestHandler.ts` recognises repeated requests, which
 * aren't applied again. `repeatedReplies.ts` prepares their replies.
 */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import type { ServerMs } from '../rules/times.ts';
import type { FieldShapes, Shape } from '../rules/valueShapes.ts';
import type { PlayerGameState } from './playerGameState.ts';
import { conflict } from './refusals.ts';
import type { SharedWorldState } from './sharedWorldState.ts';
import type { Account, AccountStore } from './store/accounts.ts';
import type { CompanySeenByOthers } from './store/companies.ts';
import type { RecordStore } from './store/recordsOutsideGameState.ts';
import type { TokenSigner } from './transport/tokenSigner.ts';

export interface ServerStateAndServices {
  /** The data that all players share. */
  readonly world: SharedWorldState;
  readonly accounts: AccountStore;
  /** Returns the company of every player who has one. */
  readonly companies: () => readonly CompanySeenByOthers[];
  readonly reference: ReferenceQueries;
  /** Milliseconds since the epoch by the server's clock. */
  readonly now: ServerMs;
  /** `now` as an ISO string, as records store it. */
  readonly time: string;
  readonly rng: () => number;
  /** Sends an event to every player, once all changes of the transaction are stored. */
  announce(type: string, payload: unknown): void;
  /** Signs data that a client has to send back later, and checks the signature when the data comes back. */
  readonly tokens: Pick<TokenSigner, 'seal' | 'open'>;
}

/** What a rule can use to answer one player's request. */
export interface EndpointContext extends ServerStateAndServices {
  readonly account: Account;
  readonly game: PlayerGameState;
  /** The id of a request that changes the game. Empty for a query. */
  readonly requestId: string;
  /** Takes the money, or refuses the request with "INSUFFICIENT_FUNDS". Returns the id of the entry in the books. */
  pay(amount: number, reason: string): string;
  /** Adds `amount` to the balance. A negative amount lowers the balance, even below 0. */
  book(amount: number, reason: string, txnId?: string): string;
  /**
   * Returns the store for one kind of record, such as `recordStore<Offer>('offers')`. It suits records that pile up over the
   * years, and are read one by one.
   */
  recordStore<Kept extends object>(name: string): RecordStore<Kept>;
  /** Runs `change` after the reply has been made, so that the reply doesn't show the change yet. */
  afterReply(change: () => void): void;
}

/** For endpoints that also work when the player has no game. They begin or end a game by setting `game`. */
export type AccountEndpointContext = Omit<EndpointContext, 'game' | 'requestId'> & {
  game: PlayerGameState | null;
  requestId: string;
};

export interface Endpoint<Request = never, Reply = unknown> {
  readonly kind: 'mutation' | 'query';
  readonly fields: FieldShapes<object>;
  // Declared as a method, because the compiler then accepts endpoints with different types of requests in one table.
  rule(context: AccountEndpointContext, request: unknown): Reply;
  /** This field never has a value. Its type makes the compiler check that a rule reads only what clients send. */
  readonly reads?: (request: Request) => void;
  readonly repeated: Repeated;
}

/** The shape of each field of a request. With `NoInfer`, the compiler takes the type of the request from the table of calls. */
type RequestFields<Request> = FieldShapes<NoInfer<Request>>;
/** Stands for a field that clients send, and that this server doesn't need. */
export const unusedField: Shape<undefined> = () => undefined;

/**
 * What happens when a known request id comes with another body: the request gets the first answer, is refused, or is applied like
 * a new one.
 */
type Repeated = 'first answer' | 'refused' | 'applied anew';

/** The endpoints of one file in `endpoints/`, one for each call. */
export type EndpointGroup<Calls extends { [Name in keyof Calls]: { request: unknown; reply: unknown } }> = {
  readonly [Name in keyof Calls]: Endpoint<Calls[Name]['request'], Calls[Name]['reply']>;
};

const inGame =
  <Request, Reply>(rule: (context: EndpointContext, request: Request) => Reply) =>
  (context: AccountEndpointContext, request: Request): Reply => {
    if (!context.game) throw conflict('NOT_INITIALIZED');
    return rule(context as EndpointContext, request);
  };

/** Creates an endpoint that changes the game. A request that is sent again with the same id is applied only once. */
export const defineMutation = <Request extends object, Reply>(
  fields: RequestFields<Request>,
  rule: (context: EndpointContext, request: Request) => Reply,
  repeated: Repeated = 'first answer',
): Endpoint<Request, Reply> => ({ kind: 'mutation', fields, rule: inGame(rule), repeated });

/**
 * Creates an endpoint for reading. If its rule changes something all the same, such as the progress of a flight, the change is
 * stored.
 */
export const defineQuery = <Request extends object, Reply>(
  fields: RequestFields<Request>,
  rule: (context: EndpointContext, request: Request) => Reply,
): Endpoint<Request, Reply> => ({ kind: 'query', fields, rule: inGame(rule), repeated: 'applied anew' });

/** Creates an endpoint for reading that returns `empty` as long as the player has no game. */
export const defineQueryEmptyWithoutGame = <Request extends object, Reply>(
  fields: RequestFields<Request>,
  empty: Reply,
  rule: (context: EndpointContext, request: Request) => Reply,
): Endpoint<Request, Reply> =>
  defineQueryNeedingNoGame(fields, (context, request) => (context.game ? rule(context as EndpointContext, request) : empty));

export const defineMutationNeedingNoGame = <Request extends object, Reply>(
  fields: RequestFields<Request>,
  rule: (context: AccountEndpointContext, request: Request) => Reply,
  repeated: Repeated = 'first answer',
): Endpoint<Request, Reply> => ({ kind: 'mutation', fields, rule, repeated });

export const defineQueryNeedingNoGame = <Request extends object, Reply>(
  fields: RequestFields<Request>,
  rule: (context: AccountEndpointContext, request: Request) => Reply,
): Endpoint<Request, Reply> => ({ kind: 'query', fields, rule, repeated: 'applied anew' });
