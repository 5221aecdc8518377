/** A player's or a company's new name, for which the server has taken money. */
import type { Database } from 'better-sqlite3';
import { NAME_CHANGE_COST } from '../../rules/nameChange.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { fieldsOf, isNumber, textOf } from '../save/untypedFields.ts';
import type { EconomyMirror } from './economyMirror.ts';
import { applyMirrorRow } from './mirrorRows.ts';

type PaidNameChange = ServerReplyData<'POST /v1/account/rename'>;

const economyNumbers = [
  'balance',
  'special_currency',
  'loan_amount',
  'xp',
  'level',
  'reputation',
  'flight_seconds_acc',
  'version',
] as const;

/** Raises a code for a receipt that doesn't say plainly what was bought and what is left. */
export const validatePaidNameChange: (receipt: unknown) => asserts receipt is PaidNameChange = (receipt) => {
  const { account, economy, change } = fieldsOf(receipt);
  if (!account || !economy || !change) throw new Error('INVALID_NAME_CHANGE_RESULT');

  const { target, name, cost, txn_id } = fieldsOf(change);
  const price = target === 'nickname' || target === 'company_name' ? NAME_CHANGE_COST[target] : undefined;
  const isReceipt = price !== undefined && cost === price && textOf(name).trim() !== '' && textOf(txn_id) !== '';
  if (!isReceipt) throw new Error('INVALID_NAME_CHANGE_RECEIPT');

  const { nickname, company_name, company_tag } = fieldsOf(account);
  const isIdentity = [nickname, company_name, company_tag].every((part) => part === null || typeof part === 'string');
  if (!isIdentity) throw new Error('INVALID_NAME_CHANGE_IDENTITY');

  const amounts = fieldsOf(economy);
  const isEconomy =
    economyNumbers.every((key) => isNumber(amounts[key])) && Number(amounts.balance) >= 0 && Number.isInteger(amounts.version);
  if (!isEconomy) throw new Error('INVALID_NAME_CHANGE_ECONOMY');
};

/** Names that an older receipt brings are older too: they stay out with its money. */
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
