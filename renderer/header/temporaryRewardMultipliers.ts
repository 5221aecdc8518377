/** Finds which of the server's reward events the bar at the top shows, and when that changes. */
import type { TemporaryRewardMultiplier } from '../../rules/records/server/accountCalls.ts';
import type { RewardEventDisplay } from '../../rules/records/server/connection.ts';

export interface RewardMultiplierAndEvents {
  /** The value 1 means that there is nothing to show. */
  readonly multiplier: number;
  /** The events that have this multiplier. */
  readonly events: readonly TemporaryRewardMultiplier[];
}

export interface RewardEventBadges {
  readonly xp: RewardMultiplierAndEvents;
  readonly cash: RewardMultiplierAndEvents;
}

/** Returns the time by the server's clock. It is never earlier than `serverTime`. */
export const rewardEventNow = ({ serverTime, receivedAt }: RewardEventDisplay, localNow = Date.now()): number =>
  serverTime + Math.max(0, localNow - receivedAt);

/** Returns when the next event begins or ends. */
export const nextRewardEventBoundary = ({ events }: RewardEventDisplay, now: number): number | null => {
  const boundaries = events.flatMap(({ startsAt, endsAt }) => [Date.parse(startsAt), Date.parse(endsAt)]);
  const next = Math.min(...boundaries.filter((boundary) => boundary > now));
  return Number.isFinite(next) ? next : null;
};

/** Whether the event is under way. An event with an empty list of `kinds` or `missionTypes` never applies. */
const isActive = ({ startsAt, endsAt, kinds, missionTypes }: TemporaryRewardMultiplier, now: number): boolean =>
  Date.parse(startsAt) <= now && now < Date.parse(endsAt) && kinds.length > 0 && missionTypes?.length !== 0;

const takeBest = (
  events: readonly TemporaryRewardMultiplier[],
  axis: 'xpMultiplier' | 'cashMultiplier',
): RewardMultiplierAndEvents => {
  const multiplier = Math.max(1, ...events.map((event) => event[axis]));
  return { multiplier, events: multiplier > 1 ? events.filter((event) => event[axis] === multiplier) : [] };
};

export const rewardEventBadges = (display: RewardEventDisplay | null, now: number): RewardEventBadges => {
  const active = display?.events.filter((event) => isActive(event, now)) ?? [];
  // Events for hired crews don't multiply the player's experience, because the player gets none from the crews' flights.
  const forPlayer = active.filter(({ kinds }) => kinds.some((kind) => kind !== 'ai'));
  return { xp: takeBest(forPlayer, 'xpMultiplier'), cash: takeBest(active, 'cashMultiplier') };
};
