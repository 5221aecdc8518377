import { changeTab } from '../state/tabsAndSubScreens.ts';
import { fillDuration } from '../texts/durations.ts';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { closeAcquiredAircraftDialog, useMarket } from './marketStore.ts';
import './acquiredAircraftDialog.css';

/** Celebrates an aircraft that the company has just got. If it is still on its way, closing the dialog opens the map. */
export const AcquiredAircraftDialog = () => {
  const acquisition = useMarket((market) => market.acquisition);
  if (!acquisition) return null;
  const { name, image, registration, arrivesInMs } = acquisition;
  const close = () => {
    closeAcquiredAircraftDialog();
    if (arrivesInMs > 0) changeTab('map');
  };
  // A moment has passed since the delivery began. Without rounding, a delivery of one minute would be shown as 0 minutes.
  const arrival = fillDuration('mkt_purchase_done_arrival', Math.round(arrivesInMs / 60_000));
  return (
    <Dialog label={t('mkt_purchase_done_title')} className="aircraft-dialog acquired" onDismiss={close}>
      <div className="rollout">
        <i className="beam" />
        <i className="beam" />
        {image && <img src={image} alt="" />}
        <i className="lights" />
      </div>
      <h2>{t('mkt_purchase_done_title')}</h2>
      <p className="name">
        {name} {registration && <b>{registration}</b>}
      </p>
      <p>{arrivesInMs > 0 ? arrival : t('mkt_purchase_done_instant')}</p>
      <footer>
        <button type="button" className="primary" onClick={close}>
          {t('mkt_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
