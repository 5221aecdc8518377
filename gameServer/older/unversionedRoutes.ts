/** Answers the calls outside "/v1/", whose replies have no envelope: sign-in, names, the ranking, cloud saves and updates. */
import type { AccountEndpointContext, ServerStateAndServices } from '../endpointDefinition.ts';
import { Refusal } from '../refusals.ts';
import type { RequestTurns } from '../requestTurns.ts';
import type { Account } from '../store/accounts.ts';
import { createJsonResponse, type IncomingRequest, type OutgoingResponse } from '../transport/httpRequestAndResponse.ts';

/** A call that only a signed-in player can send. */
export type SignedInRoute = (context: AccountEndpointContext, incoming: IncomingRequest) => OutgoingResponse;
/** A call that anybody can send. */
export type RouteWithoutSignIn = (context: ServerStateAndServices, incoming: IncomingRequest) => OutgoingResponse;

export const mapAccessAndProgramUpdates = {
  // The key for the maps can be any string, because the game server itself serves the maps.
  'GET /map-key': () => createJsonResponse({ success: true, api_key: 'local' }),
  'GET /update/latest': (_, { query }) => createJsonResponse({ available: false, version: query.get('currentVersion') ?? '' }),
} satisfies Readonly<Record<string, SignedInRoute>>;

export const createUnversionedRoutes = (
  turns: RequestTurns,
  open: Readonly<Record<string, RouteWithoutSignIn>>,
  routes: Readonly<Record<string, SignedInRoute>>,
) => ({
  /** Answers a call that anybody can send. Returns null for any other call. */
  answerAnybody: (incoming: IncomingRequest): OutgoingResponse | null => {
    const route = open[`${incoming.method} ${incoming.path}`];
    return route ? turns.runWorld((context) => route(context, incoming)) : null;
  },
  answer: (account: Account, incoming: IncomingRequest): OutgoingResponse => {
    const route = routes[`${incoming.method} ${incoming.path}`];
    if (!route) throw new Refusal(404, 'NOT_FOUND');
    return turns.run(
      account,
      (context) => route(context, incoming),
      (_, outgoing) => outgoing,
    );
  },
});

export type UnversionedRoutes = ReturnType<typeof createUnversionedRoutes>;
