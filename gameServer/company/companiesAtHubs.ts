/** Lists the companies at a hub, and the hubs with the most companies. */
import type { PlayerWithHubAtAirport } from '../../rules/records/server/economyCalls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';

interface Page {
  readonly icao: string;
  readonly limit: number;
  /** The id of the last user on the previous page, or 0 for the first page. */
  readonly afterUserId: number;
}

const everybody = ({ companies, world }: EndpointContext) => [
  ...companies(),
  ...world.players.map(({ user_id, company_name, captain_name, level, hub_icao }) => ({
    userId: user_id,
    companyName: company_name,
    playerName: captain_name,
    level,
    hubIcao: hub_icao,
  })),
];

export const listCompaniesAtHub = (context: EndpointContext, { icao, limit, afterUserId }: Page) => {
  const neighbours = everybody(context)
    .filter(({ hubIcao }) => hubIcao === icao)
    .sort((a, b) => a.userId - b.userId);
  const rest = neighbours.filter(({ userId }) => userId > afterUserId);
  const page = rest.slice(0, limit);
  return {
    users: page.map(
      ({ userId, companyName, playerName, level }): PlayerWithHubAtAirport => ({
        company_name: companyName,
        player_name: playerName,
        level,
        is_self: userId === context.account.userId,
      }),
    ),
    total_count: neighbours.length,
    next_after_user_id: rest.length > page.length ? (page.at(-1)?.userId ?? null) : null,
  };
};

/** Returns the hubs with the most companies, the most popular hub first. */
export const listPopularHubs = (context: EndpointContext, limit: number) => {
  const counts = new Map<string, number>();
  for (const { hubIcao } of everybody(context)) if (hubIcao) counts.set(hubIcao, (counts.get(hubIcao) ?? 0) + 1);
  const hubs = [...counts].map(([hub_icao, user_count]) => ({ hub_icao, user_count }));
  return hubs.sort((a, b) => b.user_count - a.user_count || a.hub_icao.localeCompare(b.hub_icao)).slice(0, limit);
};
