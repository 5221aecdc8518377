/** The missions that the player flies. */
import type { MissionCalls } from '../../rules/records/server/missionCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const missions: Area<MissionCalls> = {
  'POST /v1/missions/sign-offers': notBuilt,
  'POST /v1/missions/consume-items': notBuilt,
  'POST /v1/missions/lease-bind': notBuilt,
  'POST /v1/missions/lease-abandon': notBuilt,
  'POST /v1/missions/prepare-complete': notBuilt,
  'POST /v1/missions/complete': notBuilt,
  'POST /v1/missions/maintenance-complete': notBuilt,
  'POST /v1/missions/fail': notBuilt,
};
