/**
 * Calls that are used only by developers, and by programs that play the game automatically. The calls do nothing in players'
 * builds.
 */
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { anything, nullOr, number, text } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  oneWayChannel,
  requestChannel,
  type UncheckedArgument,
} from '../channelDeclarations.ts';

type AutoplayRecordAnswer = { readonly ok: true } | { readonly ok: false; readonly code: string };

const refusal = declareAnswerType<V1Failure>();

export const developerApiMembers = {
  diagMark: oneWayChannel('v1:diag-mark', declareArguments<[label: string]>(text)),
  autoplayQaEnabled: requestChannel('v1:autoplay-qa-enabled', noArguments, declareAnswerType<boolean>()),
  /** Returns the notes that a test program has stored with `autoplayQaRecordState`, or null when there are none. */
  autoplayQaReadState: requestChannel(
    'v1:autoplay-qa-read-state',
    noArguments,
    declareAnswerType<Readonly<Record<string, unknown>> | null>(),
  ),
  autoplayQaRecordState: requestChannel(
    'v1:autoplay-qa-record-state',
    declareArguments<[state: UncheckedArgument<object>]>(anything),
    declareAnswerType<AutoplayRecordAnswer>(),
  ),

  /** Only the server is allowed to give money or skip time, so these three calls are always refused. */
  missionDevFastForward: requestChannel(
    'v1:mission-dev-fast-forward',
    declareArguments<[offerToken: string, aircraftLocalId: number | null]>(text, nullOr(number)),
    refusal,
    (offerToken: string, aircraftLocalId?: number | null) => [offerToken, aircraftLocalId ?? null],
  ),
  aiDevFastForward: requestChannel(
    'v1:ai-dev-fast-forward',
    declareArguments<[sessionId: string, deltaSec: number]>(text, number),
    refusal,
  ),
  devGrant: requestChannel('v1:dev-grant', noArguments, refusal),
} as const;
