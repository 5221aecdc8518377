/** Reads why the game server refused a request. The reason is JSON in the `message` of the failure. */
import type { V1Failure } from './records/server/callResult.ts';
import { anyObject, type Fields, parseAndCheckJson } from './valueShapes.ts';

/** Returns the details of a refusal, or an empty object when the message is plain text. */
export const readRefusal = ({ message }: Pick<V1Failure, 'message'>): Fields => parseAndCheckJson(message, anyObject) ?? {};

/** Returns the code of the game's rule that refused the request, or else the code of the failure itself. */
export const readRefusalCode = (failure: Pick<V1Failure, 'code' | 'message'>): string => {
  const { code: rule } = readRefusal(failure);
  return typeof rule === 'string' ? rule : failure.code;
};

/** Whether the request failed because the aircraft flies a mission. The save might not contain that mission yet. */
export const isAircraftBusy = (failure: Pick<V1Failure, 'code' | 'message'>): boolean => {
  const { code = failure.message?.includes('AIRCRAFT_BUSY') && 'AIRCRAFT_BUSY' } = readRefusal(failure);
  return failure.code === 'AIRCRAFT_BUSY' || (failure.code === 'CONFLICT' && code === 'AIRCRAFT_BUSY');
};
