/** Checks the server's receipt for a name change that the player has paid for. */
import { NAME_CHANGE_COST } from '../../rules/playerAndCompanyNameChange.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../readUntypedValues.ts';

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

/** Throws a code when the receipt doesn't say clearly what was bought, and how much money is left. */
export const validatePaidNameChange: (receipt: unknown) => asserts receipt is PaidNameChange = (receipt) => {
  const { account, economy, change } = fieldsOf(receipt);
  if (!account || !economy || !change) throw new Error('INVALID_NAME_CHANGE_RESULT');

  const { target, name, cost, txn_id } = fieldsOf(change);
  const price = target === 'nickname' || target === 'company_name' ? NAME_CHANGE_COST[target] : undefined;
  const isReceipt = price !== undefined && cost === price && textOrEmpty(name).trim() !== '' && textOrEmpty(txn_id) !== '';
  if (!isReceipt) throw new Error('INVALID_NAME_CHANGE_RECEIPT');

  const { nickname, company_name, company_tag } = fieldsOf(account);
  const isIdentity = [nickname, company_name, company_tag].every((part) => part === null || typeof part === 'string');
  if (!isIdentity) throw new Error('INVALID_NAME_CHANGE_IDENTITY');

  const amounts = fieldsOf(economy);
  const isEconomy =
    economyNumbers.every((key) => isNumber(amounts[key])) && Number(amounts.balance) >= 0 && Number.isInteger(amounts.version);
  if (!isEconomy) throw new Error('INVALID_NAME_CHANGE_ECONOMY');
};
