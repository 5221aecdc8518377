/** Writes the new name of a player or a company into the save, after the server has taken the money for it. */
import type { Database } from 'better-sqlite3';
import { validatePaidNameChange } from '../serverLink/checkPaidNameChangeReply.ts';
import type { EconomyMirror } from './economyMirror.ts';
import { applyMirrorRow } from './mirrorRows.ts';

/** Writes nothing if the receipt is older than the save. */
export const applyPaidNameChange = (
  db: Database,
  receipt: unknown,
  applyEconomy: EconomyMirror['applyEconomyMirrorOutcome'],
): void => {
  validatePaidNameChange(receipt);
  const { account, economy } = receipt;
  db.transaction(() => {
    const outcome = applyEconomy(economy);
    if (outcome === 'failed') throw new Error('NAME_CHANGE_PROJECTION_FAILED');
    if (outcome === 'stale') return;
    applyMirrorRow(db, 'user_status', 1, {
      player_name: account.nickname ?? undefined,
      company_name: account.company_name ?? undefined,
      company_tag: account.company_tag ?? undefined,
    });
  })();
};
