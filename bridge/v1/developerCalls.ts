/**
 * Calls that are used only by developers, and by programs that play the game automatically. The calls do nothing in players'
 * builds.
 */
import type { V1Failure } from '../../rules/records/server/result.ts';
import { anything, nullable, number, text } from '../checks.ts';
import { answersWith, noArguments, oneWayMessage, request, takesArguments, type UncheckedArgument } from '../table.ts';

type AutoplayRecordAnswer = { readonly ok: true } | { readonly ok: false; readonly code: string };

const refusal = answersWith<V1Failure>();

export const developerApiMembers = {
  diagMark: oneWayMessage('v1:diag-mark', takesArguments<[label: string]>(text)),
  autoplayQaEnabled: request('v1:autoplay-qa-enabled', noArguments, answersWith<boolean>()),
  /** Returns the notes that a test program has stored with `autoplayQaRecordState`, or null when there are none. */
  autoplayQaReadState: request('v1:autoplay-qa-read-state', noArguments, answersWith<Readonly<Record<string, unknown>> | null>()),
  autoplayQaRecordState: request(
    'v1:autoplay-qa-record-state',
    takesArguments<[state: UncheckedArgument<object>]>(anything),
    answersWith<AutoplayRecordAnswer>(),
  ),

  /** Only the server is allowed to give money or skip time, so these three calls are always refused. */
  missionDevFastForward: request(
    'v1:mission-dev-fast-forward',
    takesArguments<[offerToken: string, aircraftLocalId: number | null]>(text, nullable(number)),
    refusal,
    (offerToken: string, aircraftLocalId?: number | null) => [offerToken, aircraftLocalId ?? null],
  ),
  aiDevFastForward: request(
    'v1:ai-dev-fast-forward',
    takesArguments<[sessionId: string, deltaSec: number]>(text, number),
    refusal,
  ),
  devGrant: request('v1:dev-grant', noArguments, refusal),
} as const;
