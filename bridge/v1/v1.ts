/**
 * Collects the calls with which the page reaches the game server. They say what the player wants, never what it costs or pays.
 */
import { autonomousMembers } from './autonomous.ts';
import { companyMembers } from './company.ts';
import { developmentMembers } from './development.ts';
import { fleetMembers } from './fleet.ts';
import { itemMembers } from './items.ts';
import { lateAnswerMembers } from './lateAnswers.ts';
import { missionMembers } from './missions.ts';
import { staffMembers } from './staff.ts';
import { stateMembers } from './state.ts';

export const v1API = {
  ...stateMembers,
  ...companyMembers,
  ...fleetMembers,
  ...itemMembers,
  ...staffMembers,
  ...missionMembers,
  ...lateAnswerMembers,
  ...autonomousMembers,
  ...developmentMembers,
} as const;
