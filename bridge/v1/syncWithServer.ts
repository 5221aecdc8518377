/** Tells the page how far the save agrees with the server, where aircraft and people are, and which requests are still open. */
import type { AircraftEvent } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import type { AircraftAiStatus } from '../../rules/records/aircraft.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { OpenStepAfterAnswer, RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import type { StepAfterAnswerKind } from '../../rules/records/server/stepsAfterAnswer.ts';
import { anyObject } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
  synchronousChannel,
} from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

/** A change of an aircraft's state that is stored only in the save, and isn't sent to the server. */
export interface AircraftChangeInSave {
  /** The aircraft's id in the table `owned_aircraft`. */
  readonly id: number;
  readonly event: AircraftEvent;
  /** `expectedState` and `expectedCountdown` are what the page shows. If the save says otherwise, the change is refused. */
  readonly expectedState: AircraftAiStatus;
  readonly expectedCountdown: string | null;
  /** When the hired crews last looked for missions, in milliseconds since the epoch. */
  readonly aiCheckAnchorAt?: number | null;
}

export type AircraftChangeInSaveResult =
  | { readonly ok: true; readonly projection: MovementProjection }
  | { readonly ok: false; readonly code: string; readonly projection: MovementProjection };

type StepsOver = { readonly requestId: string } | { readonly kind: StepAfterAnswerKind };

export interface LocalAndServerAircraftId {
  readonly localId: number;
  readonly instanceId: string;
}

const authorityStatus = declareAnswerType<AuthorityStatus>();

export const serverSyncApiMembers = {
  authorityStatus: requestChannel('v1:authority-status', noArguments, authorityStatus),
  /** Brings the save in line with the server, and returns the status afterwards. */
  authoritySync: requestChannel('v1:authority-sync', noArguments, authorityStatus),
  authorityLogout: requestChannel('v1:authority-logout', noArguments, authorityStatus),
  onAuthorityState: pushChannel('v1:authority-state', declarePayloadType<[status: AuthorityStatus]>()),
  markRecoveryMode: requestChannel('v1:mark-recovery-mode', noArguments, declareAnswerType<void>()),
  /** Returns whether the server has a company or a cloud save of this player. Fails when the server can't answer that. */
  checkExistingServerSave: requestChannel(
    'v1:check-existing-server-save',
    noArguments,
    declareAnswerType<{ readonly found: true; readonly company_name: string | null } | { readonly found: false }>(),
  ),

  sync: requestChannel('v1:sync', noArguments, declareServerAnswerType<'GET /v1/state/sync'>()),
  ping: requestChannel('v1:ping', noArguments, declareServerAnswerType<'GET /v1/state/ping'>()),
  /** Returns the signed-in account's open requests. */
  pendingRequests: requestChannel('v1:pending-requests', noArguments, declareAnswerType<readonly RequestJournalEntry[]>()),
  onPendingRequests: pushChannel('v1:pending-requests-changed', declarePayloadType<[requests: readonly RequestJournalEntry[]]>()),
  /**
   * Returns the player's next steps after requests that the server has answered, the oldest step first. For example, the player
   * wants to hire the job candidate whom the server has chosen.
   */
  nextSteps: requestChannel('v1:next-steps', noArguments, declareAnswerType<readonly OpenStepAfterAnswer[]>()),
  /** Called when some of the `nextSteps` weren't done before the page was reloaded or the program was closed. */
  onNextSteps: pushChannel('v1:next-steps-left', declarePayloadType<[]>()),
  /**
   * Removes steps of `nextSteps` that are done, or that can't be done any more. With `kind`, removes all steps of that kind, even
   * if they are to follow a request that is still open.
   */
  endNextSteps: requestChannel('v1:end-next-steps', declareArguments<[over: StepsOver]>(anyObject), declareAnswerType<void>()),
  getServerAvailability: requestChannel('v1:server-availability', noArguments, declareAnswerType<ServerAvailability>()),
  onServerAvailability: pushChannel('v1:server-availability', declarePayloadType<[availability: ServerAvailability]>()),
  /** Returns how many flights and check rides the server hasn't paid yet. */
  getPendingSettlementCount: requestChannel('v1:pending-settlements-count', noArguments, declareAnswerType<number>()),
  onPendingSettlementCount: pushChannel('v1:pending-settlements-count', declarePayloadType<[count: number]>()),

  getMovementProjection: synchronousChannel('v1:movement-projection', noArguments, declareAnswerType<MovementProjection>()),
  getMovementProjectionAsync: requestChannel('v1:movement-projection-read', noArguments, declareAnswerType<MovementProjection>()),
  onMovementProjection: pushChannel('v1:movement-projected', declarePayloadType<[projection: MovementProjection]>()),
  applyLocalAircraftIntent: synchronousChannel(
    'v1:aircraft-local-intent',
    declareArguments<[input: AircraftChangeInSave]>(anyObject),
    declareAnswerType<AircraftChangeInSaveResult>(),
  ),
  onAircraftInstanceMap: pushChannel(
    'v1:aircraft-instance-map',
    declarePayloadType<[linked: readonly LocalAndServerAircraftId[]]>(),
  ),
} as const;
