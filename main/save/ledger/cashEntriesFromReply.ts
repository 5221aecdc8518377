/** Turns what a server reply says about money into rows of the cash ledger. */
import { ledgerEntryKeyBuilders } from '../../../rules/ledgerEntryKeyBuilders.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../../readUntypedValues.ts';
import { type PaymentReader, transactionKey } from './paymentsInServerReplies.ts';

export interface CashEntry {
  /** Identifies the payment, so that a repeated reply adds no second row. */
  readonly source_key: string;
  readonly type: string;
  /** Positive for income, negative for an expense. */
  readonly amount: number;
  readonly balance_after: number;
  /** The main part and, after a "|", details. The main part can begin with the server's id of an aircraft or employee. */
  readonly description: string;
  /** When the money moved: now, if absent. */
  readonly created_at?: string;
}

/** Returns the ledger's row for a server reply, or null when no money moved. */
export const planCashHistory = (read: PaymentReader | null, raw: unknown, requestId: string): CashEntry | null => {
  const reply = fieldsOf(raw);
  const balance = fieldsOf(reply.economy).balance;
  if (!requestId || !isNumber(balance)) return null;
  const payment = read?.((name) => fieldsOf(reply[name]), reply);
  if (!payment || !isNumber(payment.amount) || payment.amount === 0) return null;
  return {
    source_key: payment.sourceKey || ledgerEntryKeyBuilders.request(requestId),
    type: payment.type,
    amount: payment.amount,
    balance_after: balance,
    description: payment.description,
  };
};

/** Returns the fees for renewed leases. Any server reply can report such fees, and several replies can report the same fee. */
export const planLeaseRenewalHistory = (raw: unknown): CashEntry[] => {
  const { lease_renewals } = fieldsOf(raw);
  return Array.isArray(lease_renewals) ? lease_renewals.flatMap(planRenewal) : [];
};

const planRenewal = (raw: unknown): CashEntry[] => {
  const { txn_id, aircraft_instance_id, delta, balance_after, ...renewal } = fieldsOf(raw);
  const source_key = transactionKey(txn_id);
  const description = textOrEmpty(aircraft_instance_id);
  const created_at = textOrEmpty(renewal.created_at);
  if (!source_key || !description || !created_at || !isNumber(delta) || delta >= 0 || !isNumber(balance_after)) return [];
  return [{ source_key, type: 'AIRCRAFT_LEASE_RENEWAL', amount: delta, balance_after, description, created_at }];
};
