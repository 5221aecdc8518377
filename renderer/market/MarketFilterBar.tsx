import type { MarketCategory } from '../../rules/market/aircraftForSale.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { type TextKey, t } from '../texts/texts.ts';
import { CAT_COLOR, getCatLabel } from './aircraftCategories.ts';
import { changeMarketFilter, type Sort, type SortField, useMarket } from './marketStore.ts';

interface SortChoice {
  readonly field: SortField;
  readonly label: TextKey;
  /** The direction in which the first click sorts. */
  readonly initial: 'asc' | 'desc';
}

const sortLabels: Readonly<Record<SortField, SortChoice>> = {
  price: { field: 'price', label: 'mkt_sort_price', initial: 'asc' },
  life: { field: 'life', label: 'mkt_sort_life', initial: 'desc' },
  dist: { field: 'dist', label: 'mkt_sort_pickup', initial: 'asc' },
};

const nextSort = (current: Sort, { field, initial }: SortChoice): Sort => {
  if (!current.startsWith(field)) return `${field}_${initial}`;
  return current.endsWith('asc') ? `${field}_desc` : `${field}_asc`;
};

interface Props {
  readonly view: 'buy' | 'used';
  readonly categories: readonly MarketCategory[];
  readonly sorts: readonly SortField[];
}

/** Lets the player choose which aircraft are listed, and in which order. */
export const MarketFilterBar = ({ view, categories, sorts }: Props) => {
  const { category, sort } = useMarket(({ choices }) => choices[view]);
  return (
    <div className="trade-bar">
      <button type="button" aria-pressed={category === 'ALL'} onClick={() => changeMarketFilter(view, { category: 'ALL' })}>
        {t('mkt_cat_all')}
      </button>
      {categories.map((each) => (
        <button
          key={each}
          type="button"
          aria-pressed={category === each}
          style={toTintStyle(CAT_COLOR[each])}
          onClick={() => changeMarketFilter(view, { category: each })}
        >
          {getCatLabel(each)}
        </button>
      ))}
      <div className="sorts">
        <span>{t('mkt_sort_label')}</span>
        <button type="button" aria-pressed={sort === 'default'} onClick={() => changeMarketFilter(view, { sort: 'default' })}>
          {t('mkt_sort_default')}
        </button>
        {sorts.map((field) => (
          <button
            key={field}
            type="button"
            aria-pressed={sort.startsWith(field)}
            onClick={() => changeMarketFilter(view, { sort: nextSort(sort, sortLabels[field]) })}
          >
            {t(sortLabels[field].label)}
            <i aria-hidden>{sort === `${field}_asc` ? '▲' : '▼'}</i>
          </button>
        ))}
      </div>
    </div>
  );
};
