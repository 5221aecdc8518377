/** The market's headings: their words and colours. */
import type { MarketCategory } from '../../rules/market/acquisition.ts';
import { t } from '../texts/texts.ts';

export const CAT_COLOR: Readonly<Record<MarketCategory, string>> = {
  Single: '#65b5f6',
  Multi: '#b094d4',
  Jet: '#dda45c',
  Airliner: '#e07070',
  Military: '#8fa5b8',
};

/** "Single" and "Multi" are called so in every language. */
export const getCatLabel = (category: MarketCategory): string => {
  if (category === 'Jet') return t('mkt_cat_jet');
  if (category === 'Airliner') return t('mkt_cat_airliner');
  return category === 'Military' ? t('mkt_cat_military') : category;
};
