/**
 * Collects the calls with which the page reaches the game server. They say what the player wants, never what it costs or pays.
 * The calls for names, the leaderboard and cloud saves aren't in this folder.
 */
import { autonomousApiMembers } from './autonomous.ts';
import { companyApiMembers } from './company.ts';
import { developerApiMembers } from './developerCalls.ts';
import { fleetApiMembers } from './fleet.ts';
import { itemApiMembers } from './items.ts';
import { lateAnswerApiMembers } from './lateAnswers.ts';
import { missionApiMembers } from './missions.ts';
import { staffApiMembers } from './staff.ts';
import { serverSyncApiMembers } from './syncWithServer.ts';

export const v1API = {
  ...serverSyncApiMembers,
  ...companyApiMembers,
  ...fleetApiMembers,
  ...itemApiMembers,
  ...staffApiMembers,
  ...missionApiMembers,
  ...lateAnswerApiMembers,
  ...autonomousApiMembers,
  ...developerApiMembers,
} as const;
