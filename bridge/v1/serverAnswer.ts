import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { type Answers, answers } from '../table.ts';

/** For a member that passes a call on to the game server: refusals are answers too. */
export const serverAnswer = <Call extends ServerCallName>(): Answers<V1Result<ServerReplyData<Call>>> => answers();
