/** Tells the page how far the save agrees with the server, where aircraft and people are, and which requests are still open. */
import type { AircraftEvent } from '../../rules/fleet/aircraftState.ts';
import type { AircraftAiStatus } from '../../rules/records/aircraft.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import type { OpenStepAfterAnswer, RequestJournalEntry } from '../../rules/records/server/result.ts';
import type { StepAfterAnswerKind } from '../../rules/records/server/stepsAfterAnswer.ts';
import { record } from '../checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, sync, takesArguments } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

/** A change of an aircraft's state that is stored only in the save, and isn't sent to the server. */
export interface AircraftDecision {
  /** The aircraft's id in the table `owned_aircraft`. */
  readonly id: number;
  readonly event: AircraftEvent;
  /** `expectedState` and `expectedCountdown` are what the page shows. If the save says otherwise, the change is refused. */
  readonly expectedState: AircraftAiStatus;
  readonly expectedCountdown: string | null;
  /** When the hired crews last looked for missions, in milliseconds since the epoch. */
  readonly aiCheckAnchorAt?: number | null;
}

export type AircraftDecisionResult =
  | { readonly ok: true; readonly projection: MovementProjection }
  | { readonly ok: false; readonly code: string; readonly projection: MovementProjection };

type StepsOver = { readonly requestId: string } | { readonly kind: StepAfterAnswerKind };

export interface AircraftIdPair {
  readonly localId: number;
  readonly instanceId: string;
}

const authorityStatus = answersWith<AuthorityStatus>();

export const stateApiMembers = {
  authorityStatus: request('v1:authority-status', noArguments, authorityStatus),
  /** Brings the save in line with the server, and returns the status afterwards. */
  authoritySync: request('v1:authority-sync', noArguments, authorityStatus),
  authorityLogout: request('v1:authority-logout', noArguments, authorityStatus),
  onAuthorityState: push('v1:authority-state', carriesPayload<[status: AuthorityStatus]>()),
  markRecoveryMode: request('v1:mark-recovery-mode', noArguments, answersWith<void>()),
  /** Returns whether the server has a company or a cloud save of this player. Fails when the server can't answer that. */
  checkExistingServerSave: request(
    'v1:check-existing-server-save',
    noArguments,
    answersWith<{ readonly found: true; readonly company_name: string | null } | { readonly found: false }>(),
  ),

  sync: request('v1:sync', noArguments, serverAnswer<'GET /v1/state/sync'>()),
  ping: request('v1:ping', noArguments, serverAnswer<'GET /v1/state/ping'>()),
  /** Returns the signed-in account's open requests. */
  pendingRequests: request('v1:pending-requests', noArguments, answersWith<readonly RequestJournalEntry[]>()),
  onPendingRequests: push('v1:pending-requests-changed', carriesPayload<[requests: readonly RequestJournalEntry[]]>()),
  /**
   * Returns the player's next steps after requests that the server has answered, the oldest step first. For example, the player
   * wants to hire the job candidate whom the server has chosen.
   */
  nextSteps: request('v1:next-steps', noArguments, answersWith<readonly OpenStepAfterAnswer[]>()),
  /** Called when some of the `nextSteps` weren't done before the page was reloaded or the program was closed. */
  onNextSteps: push('v1:next-steps-left', carriesPayload<[]>()),
  /**
   * Removes steps of `nextSteps` that are done, or that can't be done any more. With `kind`, removes all steps of that kind, even
   * if they are to follow a request that is still open.
   */
  endNextSteps: request('v1:end-next-steps', takesArguments<[over: StepsOver]>(record), answersWith<void>()),
  getServerAvailability: request('v1:server-availability', noArguments, answersWith<ServerAvailability>()),
  onServerAvailability: push('v1:server-availability', carriesPayload<[availability: ServerAvailability]>()),
  /** Returns how many flights and check rides the server hasn't paid yet. */
  getPendingSettlementCount: request('v1:pending-settlements-count', noArguments, answersWith<number>()),
  onPendingSettlementCount: push('v1:pending-settlements-count', carriesPayload<[count: number]>()),

  getMovementProjection: sync('v1:movement-projection', noArguments, answersWith<MovementProjection>()),
  getMovementProjectionAsync: request('v1:movement-projection-read', noArguments, answersWith<MovementProjection>()),
  onMovementProjection: push('v1:movement-projected', carriesPayload<[projection: MovementProjection]>()),
  applyLocalAircraftIntent: sync(
    'v1:aircraft-local-intent',
    takesArguments<[input: AircraftDecision]>(record),
    answersWith<AircraftDecisionResult>(),
  ),
  onAircraftInstanceMap: push('v1:aircraft-instance-map', carriesPayload<[linked: readonly AircraftIdPair[]]>()),
} as const;
