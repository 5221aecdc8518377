import { useState } from 'react';
import { isWornOut } from '../../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useEconomyEnabled } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';
import { useMarket } from '../marketStore.ts';
import { returnLease, sellAircraft } from './aircraftSalesAndLeases.ts';
import { sellPriceOf } from './ownAircraft.ts';
import { RemainingLife } from './RemainingLife.tsx';

/**
 * Returns the aircraft's type, or undefined until it is read. An old company can own a type that isn't in the market's catalogue.
 * Such a type is read from the database.
 */
const useType = (aircraftId: string): CatalogueAircraft | null | undefined => {
  const dealt = useMarket(({ catalogue }) => catalogue?.find(({ aircraft_id }) => aircraft_id === aircraftId));
  const isDealt = dealt !== undefined;
  const read = useAsyncResult(
    async () => (isDealt ? undefined : window.aircraftAPI.getById(aircraftId)),
    [aircraftId, isDealt],
    undefined,
    '[MarketTab] Aircraft lookup failed',
  );
  return dealt ?? read;
};

interface OfferProps {
  readonly aircraft: OwnedAircraft;
  readonly type: CatalogueAircraft | null | undefined;
}

const Offer = ({ aircraft, type }: OfferProps) => {
  const price = sellPriceOf(aircraft, type);
  if (price === null || !type) return <p className="offered">{type === undefined ? t('mkt_sell_loading') : '–'}</p>;
  const pct = Math.round((price / type.price_new) * 100);
  return (
    <p className="offered">
      <b>{dollars(price)}</b> <small>{fill(t('mkt_sell_ratio'), { pct, base: formatNumber(type.price_new) })}</small>
    </p>
  );
};

interface Props {
  readonly aircraft: OwnedAircraft;
  readonly onClose: () => void;
}

/** Asks whether to sell an aircraft, or to return a leased one. */
export const SellDialog = ({ aircraft, onClose }: Props) => {
  const [step, setStep] = useState<'asking' | 'sending' | 'returned'>('asking');
  const isOwned = usePlayerStore((player) => player.aircraft.some(({ id }) => id === aircraft.id));
  const isOnlyOne = usePlayerStore((player) => player.aircraft.length === 1);
  const isReady = useEconomyEnabled();
  const type = useType(aircraft.aircraft_id);
  const isLeased = Boolean(aircraft.lease_due_at);
  // If a late answer has removed the aircraft from the fleet before the player has confirmed, there is nothing left to sell. The
  // player has already been told.
  if (!isOwned && step === 'asking') return null;

  const confirm = async () => {
    setStep('sending');
    const isGone = await (isLeased ? returnLease(aircraft) : sellAircraft(aircraft)).catch((error) => {
      console.error('[MarketTab]', error);
      return false;
    });
    if (isGone && !isLeased) onClose();
    else setStep(isGone ? 'returned' : 'asking');
  };
  const isSending = step === 'sending';
  const title = t(isLeased ? 'mkt_return_title' : 'mkt_sell_title');
  return (
    <Dialog label={title} className="sell-dialog" onDismiss={isSending ? undefined : onClose}>
      <h2>{title}</h2>
      {aircraft.image && <img src={aircraft.image} alt="" />}
      <p>
        <b>{aircraft.name}</b> · {aircraft.registration || aircraft.reg} · {aircraft.type}
      </p>
      {step === 'returned' ? (
        <p className="success">{t('mkt_lease_return_completed')}</p>
      ) : (
        <>
          <RemainingLife aircraft={aircraft} />
          {!isLeased && <Offer aircraft={aircraft} type={type} />}
          <p className="hint">{t(isLeased ? 'mkt_return_warn' : 'mkt_sell_warn')}</p>
          {isOnlyOne && !isWornOut(aircraft) && <p className="hint">{t('mkt_sell_only_one')}</p>}
        </>
      )}
      <footer>
        <button type="button" className={step === 'returned' ? 'primary' : 'quiet'} disabled={isSending} onClick={onClose}>
          {t(step === 'returned' ? 'app_hire_alert_ok' : 'mkt_sell_cancel')}
        </button>
        {step !== 'returned' && (
          <ServerButton
            className="primary"
            wish={isLeased ? 'POST /v1/aircraft/return-lease' : 'POST /v1/aircraft/sell'}
            whom={aircraft.server_instance_id}
            disabled={isSending || !isReady || (!isLeased && type === undefined)}
            title={isReady ? undefined : t('srv_action_locked')}
            onClick={() => void confirm()}
          >
            {t(isSending ? 'mkt_processing' : isLeased ? 'mkt_return_confirm' : 'mkt_sell_confirm')}
          </ServerButton>
        )}
      </footer>
    </Dialog>
  );
};
