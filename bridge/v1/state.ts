/** How far the save agrees with the server, what moved, and what still has no answer. */
import type { AircraftEvent } from '../../rules/fleet/aircraftState.ts';
import type { AircraftAiStatus } from '../../rules/records/aircraft.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { AuthorityStatus, ServerAvailability } from '../../rules/records/server/connection.ts';
import type { NextStepKind } from '../../rules/records/server/nextSteps.ts';
import type { OpenStep, RequestJournalEntry } from '../../rules/records/server/result.ts';
import { record } from '../checks.ts';
import { answers, carries, none, push, request, sync, takes } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

/** A decision of the player's own about an aircraft that the server knows. */
export interface AircraftIntent {
  /** `owned_aircraft.id` */
  readonly id: number;
  readonly event: AircraftEvent;
  /** This and the next are what the page shows: when the save says otherwise, the intent is refused. */
  readonly expectedState: AircraftAiStatus;
  readonly expectedCountdown: string | null;
  /** When the crews last looked for missions, in milliseconds since the epoch. */
  readonly aiCheckAnchorAt?: number | null;
}

export type AircraftIntentResult =
  | { readonly ok: true; readonly projection: MovementProjection }
  | { readonly ok: false; readonly code: string; readonly projection: MovementProjection };

type StepsOver = { readonly requestId: string } | { readonly kind: NextStepKind };

export interface LinkedAircraft {
  readonly localId: number;
  readonly instanceId: string;
}

const authorityStatus = answers<AuthorityStatus>();

export const stateMembers = {
  authorityStatus: request('v1:authority-status', none, authorityStatus),
  /** The status at its end. */
  authoritySync: request('v1:authority-sync', none, authorityStatus),
  authorityLogout: request('v1:authority-logout', none, authorityStatus),
  onAuthorityState: push('v1:authority-state', carries<[status: AuthorityStatus]>()),
  markRecoveryMode: request('v1:mark-recovery-mode', none, answers<void>()),
  /** Fails when nobody can tell. */
  checkExistingServerSave: request(
    'v1:check-existing-server-save',
    none,
    answers<{ readonly found: true; readonly company_name: string | null } | { readonly found: false }>(),
  ),

  sync: request('v1:sync', none, serverAnswer<'GET /v1/state/sync'>()),
  ping: request('v1:ping', none, serverAnswer<'GET /v1/state/ping'>()),
  /** Of the signed-in account. */
  pendingRequests: request('v1:pending-requests', none, answers<readonly RequestJournalEntry[]>()),
  onPendingRequests: push('v1:pending-requests-changed', carries<[requests: readonly RequestJournalEntry[]]>()),
  /** Of requests that the server has answered, the oldest first. */
  nextSteps: request('v1:next-steps', none, answers<readonly OpenStep[]>()),
  /** There are some. Perhaps nobody goes on with them: the page that had asked is gone, or the program was closed. */
  onNextSteps: push('v1:next-steps-left', carries<[]>()),
  /** They are done, or can't be done: nobody takes them up again. A kind ends those of open requests too. */
  endNextSteps: request('v1:end-next-steps', takes<[over: StepsOver]>(record), answers<void>()),
  getServerAvailability: request('v1:server-availability', none, answers<ServerAvailability>()),
  onServerAvailability: push('v1:server-availability', carries<[availability: ServerAvailability]>()),
  /** Flights and check rides that the server has not paid yet. */
  getPendingSettlementCount: request('v1:pending-settlements-count', none, answers<number>()),
  onPendingSettlementCount: push('v1:pending-settlements-count', carries<[count: number]>()),

  getMovementProjection: sync('v1:movement-projection', none, answers<MovementProjection>()),
  getMovementProjectionAsync: request('v1:movement-projection-read', none, answers<MovementProjection>()),
  onMovementProjection: push('v1:movement-projected', carries<[projection: MovementProjection]>()),
  applyLocalAircraftIntent: sync(
    'v1:aircraft-local-intent',
    takes<[input: AircraftIntent]>(record),
    answers<AircraftIntentResult>(),
  ),
  onAircraftInstanceMap: push('v1:aircraft-instance-map', carries<[linked: readonly LinkedAircraft[]]>()),
} as const;
