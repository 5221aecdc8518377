/**
 * Sends the server a company that it doesn't know, because the company was founded before there was a server, or just before the
 * program ended. Until the server knows the company, the player can't buy, hire or borrow.
 */
import type { V1Failure } from '../../../rules/records/server/callResult.ts';
import { updateCompanyFromServer } from '../../company/useCompanySync.ts';
import { settle } from '../../state/settle.ts';
import { isFoundingCompany } from '../title/enterGame.ts';

/** Can safely be called whenever the server comes back, because the server imports each company only once. */
export const registerCompanyOnServer = async (): Promise<void> => {
  if (await isFoundingCompany()) return;
  const log = ({ code }: V1Failure) => console.error('[unknown company]', code);
  await settle<unknown, void>(window.v1API.importEconomy(), { done: updateCompanyFromServer, refused: log, unanswered: log });
};
