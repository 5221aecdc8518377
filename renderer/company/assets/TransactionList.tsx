import { formatAirportCodes } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { TransactionRow } from '../../../rules/records/ledger.ts';
import { twoDigits } from '../../../rules/times.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { parseUtcTimestamp } from '../../time/localDays.ts';
import { ROWS_PER_PAGE, setTransactionFilter, type TransactionFilter, useAssetDialog } from './assetDialogStore.ts';
import { translateDescription } from './transactionDescriptions.ts';
import { translateTransactionType } from './transactionTypes.ts';

/** Writes a stored UTC time as the player's local time, such as "03/08 18:05". */
const formatTxDate = (stored: string | null | undefined): string => {
  const time = parseUtcTimestamp(stored);
  if (!time) return '';
  const [month, day, hour, minute] = [time.getMonth() + 1, time.getDate(), time.getHours(), time.getMinutes()].map(twoDigits);
  return `${month}/${day} ${hour}:${minute}`;
};

const passes: Readonly<Record<TransactionFilter, (amount: number) => boolean>> = {
  all: () => true,
  income: (amount) => amount > 0,
  expense: (amount) => amount < 0,
};

const Row = ({ row: { type, amount, description, created_at } }: { readonly row: TransactionRow }) => {
  const [main = '', ...details] = formatAirportCodes(translateDescription(description ?? ''))
    .split('|')
    .map((part) => part.trim());
  return (
    <li>
      <time>{formatTxDate(created_at)}</time>
      <strong>{translateTransactionType(type)}</strong>
      <span>
        {main}
        {details.length > 0 && <small>{details.join(' · ')}</small>}
      </span>
      <b className={amount >= 0 ? 'success' : 'error'}>
        {amount >= 0 ? '+' : '-'}${formatNumber(Math.abs(amount))}
      </b>
    </li>
  );
};

/** Shows the company's income and expenses, newest first. */
export const TransactionList = () => {
  const { rows, filter, shown, isLoading } = useAssetDialog();
  const passing = rows.filter(({ amount }) => passes[filter](amount));
  const hidden = passing.length - shown;
  const notice = isLoading ? 'cp_loading' : rows.length === 0 ? 'cp_tx_empty' : passing.length === 0 ? 'cp_tx_filtered' : null;
  return (
    <section className="cash-list">
      <div className="choices">
        {(['all', 'income', 'expense'] as const).map((each) => (
          <button key={each} type="button" aria-pressed={each === filter} onClick={() => setTransactionFilter(each)}>
            {t(`cp_filter_${each}`)}
          </button>
        ))}
      </div>
      {notice ? (
        <p className="hint">{t(notice)}</p>
      ) : (
        <>
          <ul>
            {passing.slice(0, shown).map((row) => (
              <Row key={row.id} row={row} />
            ))}
          </ul>
          {hidden > 0 && (
            <button type="button" className="quiet" onClick={() => useAssetDialog.setState({ shown: shown + ROWS_PER_PAGE })}>
              {fill(t('cp_load_more'), { n: formatNumber(hidden) })}
            </button>
          )}
        </>
      )}
    </section>
  );
};
