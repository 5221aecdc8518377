import { t } from '../texts/texts.ts';
import { useMarket } from './marketStore.ts';
import { readMarketCatalogue } from './useMarketData.ts';

/** Shows `text` until the aircraft types are read. If reading them has failed, shows a button that tries again. */
export const CataloguePlaceholder = ({ text }: { readonly text: string }) =>
  useMarket((market) => market.isCatalogueMissing) ? (
    <div className="trade-empty" role="alert">
      {t('app_part_failed')}
      <button type="button" className="quiet" onClick={() => void readMarketCatalogue()}>
        {t('mkt_used_refresh')}
      </button>
    </div>
  ) : (
    <p className="trade-empty">{text}</p>
  );
