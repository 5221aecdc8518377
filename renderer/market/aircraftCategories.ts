/** The names and colours of the market's aircraft categories. */
import type { MarketCategory } from '../../rules/market/aircraftForSale.ts';
import { t } from '../texts/texts.ts';

export const CAT_COLOR: Readonly<Record<MarketCategory, string>> = {
  Single: '#65b5f6',
  Multi: '#b094d4',
  Jet: '#dda45c',
  Airliner: '#e07070',
  Military: '#8fa5b8',
};

/** "Single" and "Multi" are the same in every language, so they have no texts. */
export const getCatLabel = (category: MarketCategory): string => {
  if (category === 'Jet') return t('mkt_cat_jet');
  if (category === 'Airliner') return t('mkt_cat_airliner');
  return category === 'Military' ? t('mkt_cat_military') : category;
};
