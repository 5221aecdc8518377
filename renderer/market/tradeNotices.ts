import { tellPlayerOnce } from '../state/wishOutcomes.ts';

/** Tells the player why something couldn't be bought or sold. Several sales that fail for one reason give one message. */
export const showTradeNotice = (text: string): void => tellPlayerOnce(`⚠ ${text}`);

/**
 * Returns true when `reason` is null, which means success. Otherwise shows the reason, unless it is empty because the player
 * knows it already.
 */
export const showNoticeIfTradeFailed = (reason: string | null): boolean => {
  if (reason) showTradeNotice(reason);
  return reason === null;
};
