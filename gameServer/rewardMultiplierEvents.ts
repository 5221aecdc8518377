/** Computes how much more a flight pays during reward events. */
import type { MissionType } from '../rules/records/mission.ts';
import type { TemporaryRewardMultiplier } from '../rules/records/server/accountCalls.ts';

/**
 * Returns the factors for the money and the experience of a flight. Of several events that run now, the largest factor counts.
 */
export const findRewardFactors = (
  events: readonly TemporaryRewardMultiplier[],
  kind: TemporaryRewardMultiplier['kinds'][number],
  missionType: MissionType,
  now: number,
): { readonly cash: number; readonly xp: number } => {
  const running = events.filter(
    ({ startsAt, endsAt, kinds, missionTypes }) =>
      Date.parse(startsAt) <= now &&
      now < Date.parse(endsAt) &&
      kinds.includes(kind) &&
      (missionTypes?.includes(missionType) ?? true),
  );
  const largest = (factors: readonly number[]): number => (factors.length > 0 ? Math.max(...factors) : 1);
  return {
    cash: largest(running.map(({ cashMultiplier }) => cashMultiplier)),
    xp: largest(running.map(({ xpMultiplier }) => xpMultiplier)),
  };
};
