/** Checks the server's reward events, and prepares them for the page. */
import type { TemporaryRewardMultiplier } from '../../rules/records/server/accountCalls.ts';
import type { RewardEventDisplay } from '../../rules/records/server/connection.ts';
import { fieldsOf } from '../readUntypedValues.ts';

const kinds: readonly unknown[] = ['ordinary', 'global', 'ai'] satisfies TemporaryRewardMultiplier['kinds'];

/**
 * Returns the reward events for the page, or null when any part of them is invalid. `receivedAt` is in milliseconds since the
 * epoch.
 */
export const readRewardEventDisplay = (events: unknown, serverTime: unknown, receivedAt: number): RewardEventDisplay | null => {
  const time = Date.parse(String(serverTime));
  if (!Array.isArray(events) || !Number.isFinite(time) || !events.every(isRewardEvent)) return null;
  if (new Set(events.map(({ id }) => id)).size < events.length) return null;
  return { events, serverTime: time, receivedAt };
};

const isRewardEvent = (event: unknown): event is TemporaryRewardMultiplier => {
  const { id, startsAt, endsAt, xpMultiplier, cashMultiplier, kinds: given, missionTypes } = fieldsOf(event);
  return (
    typeof id === 'string' &&
    id !== '' &&
    // This is also false when one of the times can't be read.
    utcTime(startsAt) < utcTime(endsAt) &&
    [xpMultiplier, cashMultiplier].every((multiplier) => Number.isFinite(multiplier) && Number(multiplier) > 0) &&
    Array.isArray(given) &&
    given.every((kind) => kinds.includes(kind)) &&
    (missionTypes === undefined || (Array.isArray(missionTypes) && missionTypes.every((type) => typeof type === 'string')))
  );
};

const utcTime = (text: unknown): number => (typeof text === 'string' && text.endsWith('Z') ? Date.parse(text) : Number.NaN);
