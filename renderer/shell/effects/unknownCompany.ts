/**
 * A company of which no server has ever heard: from before there was one, or founded just before the program ended. Until it
 * is told, nobody can buy, hire or borrow.
 */
import type { V1Failure } from '../../../rules/records/server/result.ts';
import { bringCompanyInLine } from '../../company/useCompanyData.ts';
import { settle } from '../../state/settle.ts';
import { isFounding } from '../title/enterGame.ts';

/** Asked again as often as the server comes back: it takes each company over once. */
export const tellUnknownCompany = async (): Promise<void> => {
  if (await isFounding()) return;
  const log = ({ code }: V1Failure) => console.error('[unknown company]', code);
  await settle<unknown, void>(window.v1API.importEconomy(), { done: bringCompanyInLine, refused: log, unanswered: log });
};
