/** For developers and for programs that play the game by themselves. Players' builds refuse all of it. */
import type { V1Failure } from '../../rules/records/server/result.ts';
import { anything, nullable, number, text } from '../checks.ts';
import { answers, none, oneWay, request, takes, type Unjudged } from '../table.ts';

type AutoplayRecordAnswer = { readonly ok: true } | { readonly ok: false; readonly code: string };

const refusal = answers<V1Failure>();

export const developmentMembers = {
  diagMark: oneWay('v1:diag-mark', takes<[label: string]>(text)),
  autoplayQaEnabled: request('v1:autoplay-qa-enabled', none, answers<boolean>()),
  /** Null when nothing has been recorded. */
  autoplayQaReadState: request('v1:autoplay-qa-read-state', none, answers<Readonly<Record<string, unknown>> | null>()),
  autoplayQaRecordState: request(
    'v1:autoplay-qa-record-state',
    takes<[state: Unjudged<object>]>(anything),
    answers<AutoplayRecordAnswer>(),
  ),

  /** Gifts and leaps in time are for the server to make: these three are always refused. */
  missionDevFastForward: request(
    'v1:mission-dev-fast-forward',
    takes<[offerToken: string, aircraftLocalId: number | null]>(text, nullable(number)),
    refusal,
    (offerToken: string, aircraftLocalId?: number | null) => [offerToken, aircraftLocalId ?? null],
  ),
  aiDevFastForward: request('v1:ai-dev-fast-forward', takes<[sessionId: string, deltaSec: number]>(text, number), refusal),
  devGrant: request('v1:dev-grant', none, refusal),
} as const;
