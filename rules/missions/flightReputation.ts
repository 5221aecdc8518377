/** What a flight does to the company's name, and whether somebody looks into the hold. */
import { reputationAfter } from '../company/reputation.ts';
import { LANDING_REP } from '../flight/landingGrade.ts';
import type { LandingGrade, MissionType } from '../records/mission.ts';
import { type Pilots, sumCrewSkill, userCopilotReputationBonus } from './crewSkills.ts';

const SEARCH_CHANCE = 0.3;
const CAUGHT_REPUTATION = -10;

/** Smugglers are searched now and then. */
export const isCaught = (missionType: MissionType, pilots: Pilots, rng: () => number): boolean =>
  missionType === 'Smuggling' && rng() < SEARCH_CHANCE * Math.max(0, 1 - sumCrewSkill(pilots, 'P14'));

interface Landing {
  readonly grade: LandingGrade;
  readonly isCaught: boolean;
  readonly copilot: Parameters<typeof userCopilotReputationBonus>[0];
  /** The part of a loss that the dispatcher wards off. */
  readonly defence: number;
}

/** The change, from the present reputation on. */
export const reputationByFlight = (before: number, { grade, isCaught: caught, copilot, defence }: Landing): number => {
  const soften = (change: number): number => (change < 0 && defence > 0 ? Math.ceil(change * (1 - defence)) : change);
  const landed = reputationAfter(before, soften(LANDING_REP[grade]));
  const searched = caught ? reputationAfter(landed, soften(CAUGHT_REPUTATION)) : landed;
  const after = reputationAfter(searched, userCopilotReputationBonus(copilot), { flat: true });
  // Tenths don't add up exactly.
  return Number((after - before).toFixed(10));
};
