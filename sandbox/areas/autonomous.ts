/** Missions that hired crews fly alone. */
import type { AutonomousCalls } from '../../rules/records/server/autonomousCalls.ts';
import { nothing } from '../checks.ts';
import { type Area, accountQuery, notBuilt } from '../endpoint.ts';

export const autonomous: Area<AutonomousCalls> = {
  'GET /v1/ai-missions': accountQuery(nothing, ({ game }) => ({ sessions: game?.aiSessions ?? [] })),
  'POST /v1/ai-missions/start': notBuilt,
  'POST /v1/ai-missions/collect': notBuilt,
  'POST /v1/ai-missions/cancel': notBuilt,
  'POST /v1/ai-missions/return-hub': notBuilt,
  'POST /v1/ai-missions/commit-progress': notBuilt,
  'POST /v1/ai-missions/resume': accountQuery(nothing, ({ game }) => ({
    sessions: game?.aiSessions.filter(({ status }) => status === 'ACTIVE') ?? [],
  })),
};
