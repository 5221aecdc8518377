/** What of a board's list still stands, and when it gets new offers. */
import type { MissionCandidate } from '../records/mission.ts';
import type { LocalMs } from '../times.ts';
import { isEventOffer } from './board.ts';
import { calcRemainingSeconds, GENERATION_INTERVAL_MS } from './lifetime.ts';

/** Lists are made and judged by the player's own machine. */
type Clock = { readonly now: LocalMs };

export interface BoardList {
  readonly missions: readonly MissionCandidate[];
  /** For offers without a time of their own. */
  readonly generatedAt: string;
}

const MINUTE_MS = 60_000;

export const remainingSecondsOf = (
  offer: Pick<MissionCandidate, 'createdAt' | 'missionType' | 'durationOffsetMin'>,
  generatedAt: string,
  clock: Clock,
): number => calcRemainingSeconds(offer.createdAt ?? generatedAt, offer.missionType, offer.durationOffsetMin ?? 0, clock);

/** Offers that join a list appear one after the other. */
export const isOfferVisible = (
  offer: Pick<MissionCandidate, 'createdAt' | 'missionType' | 'durationOffsetMin' | 'appearOffsetMin'>,
  generatedAt: string,
  clock: Clock,
): boolean =>
  Date.parse(offer.createdAt ?? generatedAt) + (offer.appearOffsetMin ?? 0) * MINUTE_MS <= clock.now &&
  remainingSecondsOf(offer, generatedAt, clock) > 0;

/** Those that haven't expired; of several to one airport the first. */
export const keepLiveOffers = ({ missions, generatedAt }: BoardList, clock: Clock): readonly MissionCandidate[] => {
  const arrivals = new Set<string>();
  return missions.filter((offer) => {
    if (remainingSecondsOf(offer, generatedAt, clock) <= 0 || arrivals.has(offer.arrival)) return false;
    arrivals.add(offer.arrival);
    return true;
  });
};

/** Made before the clock was put back: its offers would appear only when the clock is there again. */
export const isFromFuture = ({ generatedAt }: Pick<BoardList, 'generatedAt'>, { now }: Clock): boolean =>
  Date.parse(generatedAt) - now > MINUTE_MS;

interface RefreshPlan {
  readonly alive: readonly MissionCandidate[];
  /** Some are gone. */
  readonly trimmed: boolean;
  readonly action: 'generate' | 'merge' | 'none';
}

/** An empty list waits for the next merge like a full one. */
export const planMissionRefresh = (list: BoardList | null, clock: Clock): RefreshPlan => {
  if (!list) return { alive: [], trimmed: false, action: 'generate' };
  const isVoid = isFromFuture(list, clock);
  const alive = isVoid ? [] : keepLiveOffers(list, clock);
  const isDue = clock.now - Date.parse(list.generatedAt) >= GENERATION_INTERVAL_MS;
  const allGone = list.missions.length > 0 && alive.length === 0;
  return {
    alive,
    trimmed: alive.length < list.missions.length,
    action: isVoid || allGone ? 'generate' : isDue ? 'merge' : 'none',
  };
};

/** Fresh offers to other airports fill the places that are free. The event has one of its own. */
export const mergeOffers = (
  live: readonly MissionCandidate[],
  fresh: readonly MissionCandidate[],
  slots: number,
): readonly MissionCandidate[] => {
  const served = new Set(live.map(({ arrival }) => arrival));
  const all = [...live, ...fresh.filter(({ arrival }) => !served.has(arrival))];
  const ordinary = all.filter((offer) => !isEventOffer(offer)).slice(0, Math.floor(slots));
  return [...ordinary, ...all.filter(isEventOffer).slice(0, 1)];
};
