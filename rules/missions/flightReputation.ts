/** Computes how a flight changes the company's reputation, and whether smugglers are caught. */
import { reputationAfterChange } from '../company/reputation.ts';
import { LANDING_REP } from '../flight/landingGradeByAircraft.ts';
import type { LandingGrade, MissionType } from '../records/mission.ts';
import { type Pilots, sumCrewSkill, userCopilotReputationBonus } from './combinedSkillsOfHiredPilots.ts';

const SEARCH_CHANCE = 0.3;
const CAUGHT_REPUTATION = -10;

/** Whether the smuggled goods are found. The pilots' skill P14 makes this less likely. */
export const areSmugglersCaught = (missionType: MissionType, pilots: Pilots, rng: () => number): boolean =>
  missionType === 'Smuggling' && rng() < SEARCH_CHANCE * Math.max(0, 1 - sumCrewSkill(pilots, 'P14'));

interface Landing {
  readonly grade: LandingGrade;
  readonly isCaught: boolean;
  readonly copilot: Parameters<typeof userCopilotReputationBonus>[0];
  /** The fraction of a loss of reputation that the dispatcher prevents. */
  readonly defence: number;
}

/** Returns by how much the reputation changes. `before` is the reputation before the flight. */
export const flightReputationChange = (before: number, { grade, isCaught: caught, copilot, defence }: Landing): number => {
  const soften = (change: number): number => (change < 0 && defence > 0 ? Math.ceil(change * (1 - defence)) : change);
  const landed = reputationAfterChange(before, soften(LANDING_REP[grade]));
  const searched = caught ? reputationAfterChange(landed, soften(CAUGHT_REPUTATION)) : landed;
  const after = reputationAfterChange(searched, userCopilotReputationBonus(copilot), { flat: true });
  // Sums of tenths have tiny errors, which are rounded away here.
  return Number((after - before).toFixed(10));
};
