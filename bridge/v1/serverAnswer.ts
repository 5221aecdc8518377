import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { type AnswerType, answersWith } from '../table.ts';

/** Describes the answer to a call that is passed on to the game server: the server's data, or why the call failed. */
export const serverAnswer = <Call extends ServerCallName>(): AnswerType<V1Result<ServerReplyData<Call>>> => answersWith();
