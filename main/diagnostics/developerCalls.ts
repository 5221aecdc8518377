/** Answers the calls that only developers use. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { logTimeOfPageStep } from './operationTimestampsAndDurations.ts';

const refuse = (): V1Failure => ({ ok: false, status: 403, code: 'FORBIDDEN', retryable: false });

export const developerCallHandlers = {
  'v1:diag-mark': logTimeOfPageStep,
  'v1:mission-dev-fast-forward': refuse,
  'v1:ai-dev-fast-forward': refuse,
  'v1:dev-grant': refuse,
} satisfies Partial<PageCallHandlers>;
