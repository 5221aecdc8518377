import type { MissionOffer } from '../../rules/records/mission.ts';
import { showList } from '../mission/missionTab.ts';
import { t } from '../texts/texts.ts';

export const OfferDetail = ({ offer }: { readonly offer: MissionOffer }) => (
  <section className="offer-detail">
    <button type="button" className="quiet" onClick={() => showList()}>
      {t('mds_back')}
    </button>
    {offer.title}
  </section>
);
