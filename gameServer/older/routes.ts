/** Answers the calls outside "/v1/", whose replies have no envelope: sign-in, names, the ranking, cloud saves and updates. */
import type { AccountTurn, WorldTurn } from '../endpoint.ts';
import { Refusal } from '../refusals.ts';
import type { Account } from '../store/accounts.ts';
import { type Incoming, json, type Outgoing } from '../transport/message.ts';
import type { Turns } from '../turns.ts';

/** A call that only a signed-in player can send. */
export type OlderRoute = (turn: AccountTurn, incoming: Incoming) => Outgoing;
/** A call that anybody can send. */
export type OpenRoute = (turn: WorldTurn, incoming: Incoming) => Outgoing;

export const smallRoutes = {
  // The key for the maps can be any string, because the game server itself serves the maps.
  'GET /map-key': () => json({ success: true, api_key: 'local' }),
  'GET /update/latest': (_, { query }) => json({ available: false, version: query.get('currentVersion') ?? '' }),
} satisfies Readonly<Record<string, OlderRoute>>;

export const createOlderRoutes = (
  turns: Turns,
  open: Readonly<Record<string, OpenRoute>>,
  routes: Readonly<Record<string, OlderRoute>>,
) => ({
  /** Answers a call that anybody can send. Returns null for any other call. */
  answerAnybody: (incoming: Incoming): Outgoing | null => {
    const route = open[`${incoming.method} ${incoming.path}`];
    return route ? turns.runWorld((turn) => route(turn, incoming)) : null;
  },
  answer: (account: Account, incoming: Incoming): Outgoing => {
    const route = routes[`${incoming.method} ${incoming.path}`];
    if (!route) throw new Refusal(404, 'NOT_FOUND');
    return turns.run(
      account,
      (turn) => route(turn, incoming),
      (_, outgoing) => outgoing,
    );
  },
});

export type OlderRoutes = ReturnType<typeof createOlderRoutes>;
