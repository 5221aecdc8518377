/** Missions that hired crews fly alone. */
import type { AutonomousCalls } from '../../rules/records/server/autonomousCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const autonomous: Area<AutonomousCalls> = {
  'GET /v1/ai-missions': notBuilt,
  'POST /v1/ai-missions/start': notBuilt,
  'POST /v1/ai-missions/collect': notBuilt,
  'POST /v1/ai-missions/cancel': notBuilt,
  'POST /v1/ai-missions/return-hub': notBuilt,
  'POST /v1/ai-missions/commit-progress': notBuilt,
  'POST /v1/ai-missions/resume': notBuilt,
};
