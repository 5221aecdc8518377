/** Answers the calls about the ranking of all players. */
import { listOf, number, oneOf, shapeWithOnlyFields } from '../../rules/valueShapes.ts';
import { readRequest } from '../readRequest.ts';
import { createJsonResponse, readJson } from '../transport/httpRequestAndResponse.ts';
import type { RouteWithoutSignIn, SignedInRoute } from './unversionedRoutes.ts';

const categories = ['total_assets', 'total_distance', 'total_flight_time', 'total_missions_completed'] as const;
const LENGTH = 100;

interface RankedPlayer {
  readonly googleSub: string | null;
  readonly nickname: string | null;
  readonly company_name: string | null;
  readonly company_tag: string | null;
  readonly value: number;
}

/** Sorts the players, the highest value first. Players with equal values share a rank. */
const rankPlayers = <Player extends { readonly value: number }>(players: readonly Player[]) => {
  const sorted = [...players].sort((a, b) => b.value - a.value);
  return sorted.map((player) => ({ rank: 1 + sorted.findIndex(({ value }) => value === player.value), player }));
};

export const rankingRoutesWithoutSignIn = {
  'GET /leaderboard': ({ accounts, world }, { query }) => {
    const category = query.get('category') ?? '';
    const real = accounts.all().flatMap((account): RankedPlayer[] => {
      const value = account.globalRecords[category];
      const { googleSub, nickname, companyName, companyTag } = account;
      return value === undefined ? [] : [{ googleSub, nickname, company_name: companyName, company_tag: companyTag, value }];
    });
    const simulated = world.players.map(
      ({ captain_name, company_name, records }): RankedPlayer => ({
        googleSub: null,
        nickname: captain_name,
        company_name,
        company_tag: null,
        value: records[category] ?? 0,
      }),
    );
    const ranked = rankPlayers([...real, ...simulated]);
    const own = ranked.find(({ player }) => player.googleSub !== null && player.googleSub === query.get('google_sub'));
    return createJsonResponse({
      enabled: true,
      rankings: ranked.slice(0, LENGTH).map(({ rank, player: { googleSub: _, ...shown } }) => ({ rank, ...shown })),
      ...(own && { my_rank: { rank: own.rank, value: own.player.value } }),
    });
  },
} satisfies Readonly<Record<string, RouteWithoutSignIn>>;

export const signedInRankingRoutes = {
  'POST /leaderboard/submit': ({ account }, incoming) => {
    const record = shapeWithOnlyFields({ category: oneOf(...categories), value: number });
    const { global_records } = readRequest({ global_records: listOf(record) }, readJson(incoming));
    for (const { category, value } of global_records) account.globalRecords[category] = value;
    return createJsonResponse({ success: true });
  },
} satisfies Readonly<Record<string, SignedInRoute>>;
