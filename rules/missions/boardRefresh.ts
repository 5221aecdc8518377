/** Removes expired offers from a board's list, and decides when the list gets new ones. */
import type { MissionCandidate } from '../records/mission.ts';
import type { ComputerClockMs } from '../times.ts';
import { isEventOffer } from './missionBoardOffers.ts';
import { calcRemainingSeconds, GENERATION_INTERVAL_MS } from './offerLifetime.ts';

/** The time of the player's own computer. The times in the lists come from the same clock. */
type Clock = { readonly now: ComputerClockMs };

export interface OfferList {
  readonly missions: readonly MissionCandidate[];
  /** When the list was made. Offers without `createdAt` count as made at the same time. */
  readonly generatedAt: string;
}

const MINUTE_MS = 60_000;

export const secondsUntilOfferExpires = (
  offer: Pick<MissionCandidate, 'createdAt' | 'missionType' | 'durationOffsetMin'>,
  generatedAt: string,
  clock: Clock,
): number => calcRemainingSeconds(offer.createdAt ?? generatedAt, offer.missionType, offer.durationOffsetMin ?? 0, clock);

/** Whether the offer has appeared and not yet expired. Offers that join a list appear one after the other. */
export const isOfferVisible = (
  offer: Pick<MissionCandidate, 'createdAt' | 'missionType' | 'durationOffsetMin' | 'appearOffsetMin'>,
  generatedAt: string,
  clock: Clock,
): boolean =>
  Date.parse(offer.createdAt ?? generatedAt) + (offer.appearOffsetMin ?? 0) * MINUTE_MS <= clock.now &&
  secondsUntilOfferExpires(offer, generatedAt, clock) > 0;

/** Returns the offers that haven't expired. Of several offers to the same airport, only the first is kept. */
export const removeExpiredAndDuplicateOffers = (
  { missions, generatedAt }: OfferList,
  clock: Clock,
): readonly MissionCandidate[] => {
  const arrivals = new Set<string>();
  return missions.filter((offer) => {
    if (secondsUntilOfferExpires(offer, generatedAt, clock) <= 0 || arrivals.has(offer.arrival)) return false;
    arrivals.add(offer.arrival);
    return true;
  });
};

/** Whether the list seems to be from the future, because the clock was put back. Its offers would appear much too late. */
export const isOfferListFromFuture = ({ generatedAt }: Pick<OfferList, 'generatedAt'>, { now }: Clock): boolean =>
  Date.parse(generatedAt) - now > MINUTE_MS;

interface RefreshPlan {
  readonly alive: readonly MissionCandidate[];
  /** Whether offers have been removed. */
  readonly trimmed: boolean;
  readonly action: 'generate' | 'merge' | 'none';
}

/**
 * Decides whether a list is replaced or gets more offers. Even a list that was made without any offers gets new ones only after
 * `GENERATION_INTERVAL_MS`.
 */
export const planMissionRefresh = (list: OfferList | null, clock: Clock): RefreshPlan => {
  if (!list) return { alive: [], trimmed: false, action: 'generate' };
  const isVoid = isOfferListFromFuture(list, clock);
  const alive = isVoid ? [] : removeExpiredAndDuplicateOffers(list, clock);
  const isDue = clock.now - Date.parse(list.generatedAt) >= GENERATION_INTERVAL_MS;
  const allGone = list.missions.length > 0 && alive.length === 0;
  return {
    alive,
    trimmed: alive.length < list.missions.length,
    action: isVoid || allGone ? 'generate' : isDue ? 'merge' : 'none',
  };
};

/**
 * Fills the free slots of a list with new offers to airports that have no offer yet. The special event's offer takes up no slot.
 */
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
