/** The calls outside "/v1/", which have no envelope: sign-in, names, the ranking, cloud saves, updates. */

import type { AccountTurn } from './endpoint.ts';
import { Refusal } from './refusals.ts';
import type { Account } from './store/accounts.ts';
import { type Incoming, json, type Outgoing } from './transport/message.ts';
import type { Turns } from './turns.ts';

/** Of somebody who is signed in. */
export type OlderRoute = (turn: AccountTurn, incoming: Incoming) => Outgoing;
/** Of anybody. */
export type OpenRoute = (incoming: Incoming) => Outgoing;

/**
 * Both tables are keyed by method, space and path, such as "GET /path". Open routes are only
 * looked up, and the caller runs them; the others run inside a turn of the account.
 */
export const createOlderRoutes = (
  turns: Turns,
  open: Readonly<Record<string, OpenRoute>>,
  routes: Readonly<Record<string, OlderRoute>>,
) => ({
  findOpen: ({ method, path }: Incoming): OpenRoute | undefined => open[`${method} ${path}`],
  answer: (account: Account, incoming: Incoming): Outgoing => {
    const route = routes[`${incoming.method} ${incoming.path}`];
    if (!route) throw new Refusal(404, 'NOT_FOUND');
    // The query may leave google_sub out, but if it names one, it must be the account's own.
    // Otherwise the answer is 403, and no turn begins.
    const named = incoming.query.get('google_sub');
    if (named && named !== account.googleSub) return json({ success: false }, 403);
    // The last function hands on the route's own answer unchanged.
    return turns.run(
      account,
      (turn) => route(turn, incoming),
      (_, outgoing) => outgoing,
    );
  },
});

export type OlderRoutes = ReturnType<typeof createOlderRoutes>;
