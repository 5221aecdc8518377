/** Hours in which flights pay more. */
import type { MissionType } from '../rules/records/mission.ts';
import type { ServerRewardEvent } from '../rules/records/server/accountCalls.ts';

/** Factors for money and experience of a flight that begins now: of several events the largest counts. */
export const runningRewards = (
  events: readonly ServerRewardEvent[],
  kind: ServerRewardEvent['kinds'][number],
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
