import { isDiskFullError } from '../../rules/isDiskFullError.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { TextKey } from '../texts/texts.ts';

/** Returns the text for a full disk if that has caused the error, otherwise the given text. */
export const explainFailure = (error: unknown, otherwise: TextKey): TextKey =>
  isDiskFullError(error) ? 'ans_disk_full' : otherwise;

/** Throws the failure of a request, for a caller that logs the error and passes it to `explainFailure`. */
export const throwFailure = (failure: V1Failure): never => {
  throw new Error(JSON.stringify(failure));
};
