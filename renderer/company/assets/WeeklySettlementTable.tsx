import type { SettlementRow } from '../../../rules/records/ledger.ts';
import { dollars } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import { useAssetDialog } from './assetDialogStore.ts';

const columns = [
  'cp_settle_date',
  'cp_settle_interest',
  'cp_settle_salary',
  'cp_settle_fees',
  'cp_settle_total',
  'cp_settle_balance',
] as const;

const Settlement = ({ row }: { readonly row: SettlementRow }) => {
  const { settled_at, interest, salary, total, landing_fee, lighting_fee, parking_fee, rent_fee } = row;
  const date = settled_at.slice(0, 10);
  // A stored settlement doesn't contain the balance after the payment. So the balance is read from the transaction of that
  // payment.
  const balance = useAssetDialog(
    ({ rows }) =>
      rows.find(({ type, amount, created_at }) => type === 'SETTLEMENT' && amount === -total && created_at.startsWith(date))
        ?.balance_after,
  );
  const fees = [landing_fee, lighting_fee, parking_fee, rent_fee].reduce((sum, fee) => sum + (fee || 0), 0);
  return (
    <tr>
      <td>{date}</td>
      <td>-{dollars(interest || 0)}</td>
      <td>-{dollars(salary || 0)}</td>
      <td>-{dollars(fees)}</td>
      <td>-{dollars(total || 0)}</td>
      <td>{balance === undefined ? '$—' : dollars(balance)}</td>
    </tr>
  );
};

export const WeeklySettlementTable = () => {
  const settlements = useAssetDialog((dialog) => dialog.settlements);
  if (settlements.length === 0) return <p className="hint">{t('cp_settle_empty')}</p>;
  return (
    <table>
      <thead>
        <tr>
          {columns.map((column) => (
            <th key={column} scope="col">
              {t(column)}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {settlements.map((row) => (
          <Settlement key={row.settled_at} row={row} />
        ))}
      </tbody>
    </table>
  );
};
