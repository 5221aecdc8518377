/** Missions that hired crews fly alone, from the search to the pay. */
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomous.ts';
import type { SessionStatus } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { nullable, number, optional, record, text } from '../checks.ts';
import { answers, none, request, takes } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

/** One step of an aircraft's search. All but the first name the search that they mean. */
export type AiSearchCommand =
  | { readonly action: 'begin' }
  | { readonly action: 'check' | 'wait' | 'cancel'; readonly searchId: string }
  /** Does a mission begin at this airport? */
  | { readonly action: 'roll'; readonly searchId: string; readonly icao: string }
  | { readonly action: 'select'; readonly searchId: string; readonly candidate: AiMissionCandidate };

export type AiSearchAnswer =
  | { readonly ok: true; readonly plan: AiSearchPlan | null }
  | { readonly ok: false; readonly plan: AiSearchPlan | null; readonly code: string };

/** Where the save and the server's sessions differ. Numbers are ids of `ai_missions`, texts those of sessions. */
export interface AiReconcilePlan {
  readonly link: readonly { readonly localId: number; readonly sessionId: string }[];
  readonly updateProgress: readonly { readonly localId: number; readonly elapsedSec: number; readonly totalSec: number }[];
  readonly statusMismatch: readonly {
    readonly localId: number;
    readonly localStatus: string;
    readonly serverStatus: SessionStatus;
  }[];
  readonly completed: readonly number[];
  readonly localOnly: readonly number[];
  readonly serverOnly: readonly string[];
  readonly cleanup: readonly number[];
  readonly reconstruct: readonly {
    readonly sessionId: string;
    readonly aircraftLocalId: number;
    readonly pilotLocalId: number;
    readonly copilotLocalId: number | null;
  }[];
  readonly unmappable: readonly string[];
}

/** What was done about it. */
export interface AiReconcileSummary extends Pick<AiReconcilePlan, 'completed' | 'unmappable' | 'statusMismatch'> {
  readonly linked: AiReconcilePlan['link'];
  readonly progressed: AiReconcilePlan['updateProgress'];
  readonly cleaned: AiReconcilePlan['cleanup'];
  readonly reconstructed: readonly {
    readonly localId: number;
    readonly sessionId: string;
    readonly aircraftLocalId: number;
  }[];
  readonly onMissionAircraftIds: readonly number[];
}

export const autonomousMembers = {
  aiSearch: request('v1:ai-search', takes<[id: number, command: AiSearchCommand]>(number, record), answers<AiSearchAnswer>()),
  aiList: request('v1:ai-list', none, serverAnswer<'GET /v1/ai-missions'>()),
  aiStart: request(
    'v1:ai-start',
    takes<[aircraftLocalId: number, candidate: AiMissionCandidate, searchId?: string | null]>(
      number,
      record,
      optional(nullable(text)),
    ),
    serverAnswer<'POST /v1/ai-missions/start'>(),
  ),
  aiCollect: request(
    'v1:ai-collect',
    takes<[sessionId: string, claimedElapsedSec: number]>(text, number),
    serverAnswer<'POST /v1/ai-missions/collect'>(),
  ),
  /** Null when there is nothing to tell the server. */
  aiCommitProgress: request(
    'v1:ai-commit-progress',
    none,
    answers<V1Result<ServerReplyData<'POST /v1/ai-missions/commit-progress'>> | null>(),
  ),
  /** Answers when crews may fly: once the server's progress of their missions is known. That can take a while. */
  aiRuntimeGate: request('v1:ai-runtime-gate', none, answers<true>()),
  aiCancel: request('v1:ai-cancel', takes<[sessionId: string]>(text), serverAnswer<'POST /v1/ai-missions/cancel'>()),
  aiReturnHub: request(
    'v1:ai-return-hub',
    takes<[sessionId: string, toIcao: string, claimedElapsedSec: number]>(text, text, number),
    serverAnswer<'POST /v1/ai-missions/return-hub'>(),
  ),
  aiLinkSession: request('v1:ai-link-session', takes<[localId: number, sessionId: string]>(number, text), answers<true>()),
  /** Changes nothing. */
  aiReconcilePlan: request(
    'v1:ai-reconcile-plan',
    none,
    answers<{ readonly ok: true; readonly plan: AiReconcilePlan } | { readonly ok: false; readonly code: string }>(),
  ),
  aiReconcile: request(
    'v1:ai-reconcile',
    none,
    answers<
      | { readonly ok: true; readonly summary: AiReconcileSummary }
      | { readonly ok: false; readonly code: string; readonly retryable: boolean }
    >(),
  ),
} as const;
