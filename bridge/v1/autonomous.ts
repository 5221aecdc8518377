/** Calls for missions that hired crews fly without the player, from the search for a mission to its pay. */
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import type { MissionOrMaintenanceStatus } from '../../rules/records/server/autonomousCalls.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { absentOr, anyObject, nullOr, number, text } from '../../rules/valueShapes.ts';
import { declareAnswerType, declareArguments, noArguments, requestChannel } from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

/** One step in the search for an aircraft's next mission. */
export type CrewMissionSearchCommand =
  | { readonly action: 'begin' }
  | { readonly action: 'check' | 'wait' | 'cancel'; readonly searchId: string }
  /** Decides by chance whether this airport has a mission for the aircraft. */
  | { readonly action: 'roll'; readonly searchId: string; readonly icao: string }
  | { readonly action: 'select'; readonly searchId: string; readonly candidate: AiMissionCandidate };

export type CrewMissionSearchAnswer =
  | { readonly ok: true; readonly plan: AiSearchPlan | null }
  | { readonly ok: false; readonly plan: AiSearchPlan | null; readonly code: string };

/**
 * How the save's missions differ from those on the server, which are called sessions. In the fields that are lists of ids,
 * numbers are ids of `ai_missions`, and strings are ids of sessions.
 */
export interface AiReconcilePlan {
  readonly link: readonly { readonly localId: number; readonly sessionId: string }[];
  readonly updateProgress: readonly { readonly localId: number; readonly elapsedSec: number; readonly totalSec: number }[];
  readonly statusMismatch: readonly {
    readonly localId: number;
    readonly localStatus: string;
    readonly serverStatus: MissionOrMaintenanceStatus;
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

/** What has been changed in the save so that its missions agree with those on the server. */
export interface CrewMissionsReconciledWithServer extends Pick<AiReconcilePlan, 'completed' | 'unmappable' | 'statusMismatch'> {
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

export const autonomousApiMembers = {
  aiSearch: requestChannel(
    'v1:ai-search',
    declareArguments<[id: number, command: CrewMissionSearchCommand]>(number, anyObject),
    declareAnswerType<CrewMissionSearchAnswer>(),
  ),
  aiList: requestChannel('v1:ai-list', noArguments, declareServerAnswerType<'GET /v1/ai-missions'>()),
  aiStart: requestChannel(
    'v1:ai-start',
    declareArguments<[aircraftLocalId: number, candidate: AiMissionCandidate, searchId?: string | null]>(
      number,
      anyObject,
      absentOr(nullOr(text)),
    ),
    declareServerAnswerType<'POST /v1/ai-missions/start'>(),
  ),
  aiCollect: requestChannel(
    'v1:ai-collect',
    declareArguments<[sessionId: string, claimedElapsedSec: number]>(text, number),
    declareServerAnswerType<'POST /v1/ai-missions/collect'>(),
  ),
  /** Reports the progress of the hired crews to the server. Returns null when there is nothing to report. */
  aiCommitProgress: requestChannel(
    'v1:ai-commit-progress',
    noArguments,
    declareAnswerType<V1Result<ServerReplyData<'POST /v1/ai-missions/commit-progress'>> | null>(),
  ),
  /**
   * Resolves when the page is allowed to let hired crews fly. This can take a while, because the server must first have confirmed
   * how far they have flown.
   */
  aiRuntimeGate: requestChannel('v1:ai-runtime-gate', noArguments, declareAnswerType<true>()),
  aiCancel: requestChannel(
    'v1:ai-cancel',
    declareArguments<[sessionId: string]>(text),
    declareServerAnswerType<'POST /v1/ai-missions/cancel'>(),
  ),
  aiReturnHub: requestChannel(
    'v1:ai-return-hub',
    declareArguments<[sessionId: string, toIcao: string, claimedElapsedSec: number]>(text, text, number),
    declareServerAnswerType<'POST /v1/ai-missions/return-hub'>(),
  ),
  aiLinkSession: requestChannel(
    'v1:ai-link-session',
    declareArguments<[localId: number, sessionId: string]>(number, text),
    declareAnswerType<true>(),
  ),
  /** Returns how the save's missions differ from those on the server, and changes nothing. */
  aiReconcilePlan: requestChannel(
    'v1:ai-reconcile-plan',
    noArguments,
    declareAnswerType<{ readonly ok: true; readonly plan: AiReconcilePlan } | { readonly ok: false; readonly code: string }>(),
  ),
  aiReconcile: requestChannel(
    'v1:ai-reconcile',
    noArguments,
    declareAnswerType<
      | { readonly ok: true; readonly summary: CrewMissionsReconciledWithServer }
      | { readonly ok: false; readonly code: string; readonly retryable: boolean }
    >(),
  ),
} as const;
