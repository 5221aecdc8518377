/** Which of the server's reward events the header shows, and until when that holds. */
import type { ServerRewardEvent } from '../../rules/records/server/accountCalls.ts';
import type { RewardEventDisplay } from '../../rules/records/server/connection.ts';

export interface BadgeRecord {
  /** 1: nothing to show. */
  readonly multiplier: number;
  /** Those that give this multiplier. */
  readonly events: readonly ServerRewardEvent[];
}

export interface RewardEventBadges {
  readonly xp: BadgeRecord;
  readonly cash: BadgeRecord;
}

/** The server's clock. It never runs backwards. */
export const rewardEventNow = ({ serverTime, receivedAt }: RewardEventDisplay, localNow = Date.now()): number =>
  serverTime + Math.max(0, localNow - receivedAt);

/** When the next event begins or ends. */
export const nextRewardEventBoundary = ({ events }: RewardEventDisplay, now: number): number | null => {
  const boundaries = events.flatMap(({ startsAt, endsAt }) => [Date.parse(startsAt), Date.parse(endsAt)]);
  const next = Math.min(...boundaries.filter((boundary) => boundary > now));
  return Number.isFinite(next) ? next : null;
};

/** An event for no kind of flight, or for no kind of mission, never applies. */
const isActive = ({ startsAt, endsAt, kinds, missionTypes }: ServerRewardEvent, now: number): boolean =>
  Date.parse(startsAt) <= now && now < Date.parse(endsAt) && kinds.length > 0 && missionTypes?.length !== 0;

const takeBest = (events: readonly ServerRewardEvent[], axis: 'xpMultiplier' | 'cashMultiplier'): BadgeRecord => {
  const multiplier = Math.max(1, ...events.map((event) => event[axis]));
  return { multiplier, events: multiplier > 1 ? events.filter((event) => event[axis] === multiplier) : [] };
};

export const rewardEventBadges = (display: RewardEventDisplay | null, now: number): RewardEventBadges => {
  const active = display?.events.filter((event) => isActive(event, now)) ?? [];
  // The player learns nothing from flights of hired crews.
  const forPlayer = active.filter(({ kinds }) => kinds.some((kind) => kind !== 'ai'));
  return { xp: takeBest(forPlayer, 'xpMultiplier'), cash: takeBest(active, 'cashMultiplier') };
};
