import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import { type AnswerType, declareAnswerType } from '../channelDeclarations.ts';

/** Describes the answer to a call that is passed on to the game server: the server's data, or why the call failed. */
export const declareServerAnswerType = <Call extends ServerCallName>(): AnswerType<V1Result<ServerReplyData<Call>>> =>
  declareAnswerType();
