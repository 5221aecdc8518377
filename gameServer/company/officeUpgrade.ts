/** Moves the company into a larger office, if its level, reputation and money allow it. */
import { OFFICE_LEVELS } from '../../rules/company/officeLevels.ts';
import { OFFICE_REPUTATION_REQUIREMENTS } from '../../rules/company/officeUpgrade.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict } from '../refusals.ts';

/** `OFFICE_LEVELS` has a fourth level, but no screen shows it. */
const HIGHEST_LEVEL = 3;

export const upgradeOffice = (context: EndpointContext): { cost: number; from_level: number; to_level: number } => {
  const { company, economy } = context.game;
  const [from_level, to_level] = [company.office_level, company.office_level + 1];
  const present = OFFICE_LEVELS.find(({ level }) => level === from_level);
  const next = OFFICE_LEVELS.find(({ level }) => level === to_level);
  const isEarned =
    next &&
    to_level <= HIGHEST_LEVEL &&
    economy.level >= next.requiredLevel &&
    economy.reputation >= (OFFICE_REPUTATION_REQUIREMENTS[to_level]?.score ?? 0);
  if (!present || !isEarned) throw conflict('REQUIREMENT_NOT_MET');
  context.pay(present.upgradeCost, 'OFFICE_UPGRADE');
  company.office_level = to_level;
  return { cost: present.upgradeCost, from_level, to_level };
};
