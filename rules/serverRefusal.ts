/** The game's own refusals stand as JSON in the message of a failure. */
import type { V1Failure } from './records/server/result.ts';
import { type Fields, readStored, record } from './shapes.ts';

/** Empty for a plain text. */
export const readRefusal = ({ message }: Pick<V1Failure, 'message'>): Fields => readStored(message, record) ?? {};

/** The rule of the game that refused it, else what kept the server from an answer. */
export const reasonOf = (failure: Pick<V1Failure, 'code' | 'message'>): string => {
  const { code: rule } = readRefusal(failure);
  return typeof rule === 'string' ? rule : failure.code;
};

/** The aircraft flies a mission that this game may not know yet. */
export const isAircraftBusy = (failure: Pick<V1Failure, 'code' | 'message'>): boolean => {
  const { code = failure.message?.includes('AIRCRAFT_BUSY') && 'AIRCRAFT_BUSY' } = readRefusal(failure);
  return failure.code === 'AIRCRAFT_BUSY' || (failure.code === 'CONFLICT' && code === 'AIRCRAFT_BUSY');
};
