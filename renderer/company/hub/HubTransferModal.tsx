import { useEffect, useId, useRef } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import { useRentChange } from '../../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { useEconomyEnabled, useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import {
  closeHubConfirm,
  explainBlockingMaintenance,
  handleDesignateHub,
  useHubEligibility,
  useHubTransfer,
} from './hubAirportChange.ts';
import './hubTransfer.css';
import { Icon } from './icons.tsx';

const airportSize = (type: AirportType | undefined): string => (type ? t(`ss_${type}`) : '');

const Airport = ({ icao, caption }: { readonly icao: string; readonly caption: string }) => {
  const airport = useAirports(({ [icao]: known }) => known);
  return (
    <div>
      <small>{caption}</small>
      <strong>{msfsAirportCode(icao)}</strong>
      <span>{airport?.name}</span>
      <small>{airportSize(airport?.type)}</small>
    </div>
  );
};

const Price = () => {
  const { officeLevel, hubTransferUsed, balance, hubIcaos, currentAirportIcao } = usePlayerStore();
  const { amount, isRefund, isFree } = useHubEligibility().transfer;
  const airports = useAirports();
  const rentChange = useRentChange({ newHub: currentAirportIcao });
  const isWaived = isFree || amount === 0;
  const after = isWaived ? balance : balance + (isRefund ? amount : -amount);
  const rule = t(isWaived && hubTransferUsed === 0 ? 'cp_hub_first_transfer_rule' : 'cp_hub_transfer_rule');
  const sizes = {
    from: airportSize(airports[hubIcaos[0] ?? '']?.type),
    to: airportSize(airports[currentAirportIcao]?.type),
  };
  return (
    <dl>
      <dt>{t(isRefund ? 'cp_hub_transfer_refund' : 'cp_hub_transfer_fee')}</dt>
      <dd className="price">{isWaived ? t('cp_free') : dollars(amount)}</dd>
      <dd className="hint">
        {fill(rule, { level: officeLevel, ...sizes })}
        <br />
        {t('cp_hub_transfer_limit')}
      </dd>
      <dt>{t('cp_balance_cur')}</dt>
      <dd>{dollars(balance)}</dd>
      <dt>{t('cp_hub_balance_after')}</dt>
      <dd>{after < 0 && !isWaived && !isRefund ? '—' : dollars(after)}</dd>
      {rentChange && (
        <>
          <dt>{t('cp_office_up_rent')}</dt>
          <dd>{rentChange}</dd>
        </>
      )}
    </dl>
  );
};

const useObstacle = (isOnline: boolean): string | null => {
  const { maintenanceCount } = useHubEligibility();
  const error = useHubTransfer((transfer) => transfer.error);
  if (maintenanceCount > 0) return explainBlockingMaintenance(maintenanceCount);
  return isOnline ? error : t('srv_action_locked');
};

/** Shows what moving the hub costs, and what it means for staff and aircraft. */
export const HubTransferModal = () => {
  const { hubIcaos, currentAirportIcao, balance } = usePlayerStore();
  const { transfer, canDesignate } = useHubEligibility();
  const isBusy = useHubTransfer(({ isMoving }) => isMoving);
  const isOnline = useServerOnline();
  const isReady = useEconomyEnabled();
  const obstacle = useObstacle(isOnline);
  const warning = useId();
  const cancel = useRef<HTMLButtonElement>(null);
  // Without this, the focus would begin on the first button, the cross in the corner.
  useEffect(() => cancel.current?.focus(), []);
  const { amount, isRefund } = transfer;
  const isFree = transfer.isFree || amount === 0;
  const shortage = isFree || isRefund ? 0 : Math.max(0, amount - balance);

  const confirmText = (): string => {
    if (isBusy) return t('mkt_processing');
    if (shortage > 0) return t('cp_no_balance');
    if (isFree) return t('cp_hub_confirm_free');
    return fill(t(isRefund ? 'cp_hub_confirm_refund' : 'cp_hub_confirm_paid'), { n: formatNumber(amount) });
  };
  return (
    <Dialog label={t('cp_hub_transfer_title')} describedBy={warning} className="hub-transfer" onDismiss={closeHubConfirm}>
      <header>
        <Icon name="pin" />
        <div>
          <small>{t('cp_hub_transfer_eyebrow')}</small>
          <h2>{t('cp_hub_transfer_title')}</h2>
        </div>
        <CloseButton disabled={isBusy} onClick={closeHubConfirm}>
          ×
        </CloseButton>
      </header>
      <div className="way">
        <Airport icao={hubIcaos[0] ?? ''} caption={t('cp_hub_transfer_from')} />
        <Icon name="arrow" />
        <Airport icao={currentAirportIcao} caption={t('cp_hub_transfer_to')} />
      </div>
      <Price />
      <ul>
        <li>
          <Icon name="users" />
          {t('cp_hub_staff_effect')}
        </li>
        <li>
          <Icon name="plane" />
          {t('cp_hub_aircraft_effect')}
        </li>
        <li id={warning} className="far">
          <Icon name="warning" />
          {t('cp_hub_distance_warning')}
        </li>
      </ul>
      {shortage > 0 && (
        <p className="error" role="alert">
          {fill(t('cp_hub_shortage'), { n: formatNumber(shortage) })}
        </p>
      )}
      {obstacle && (
        <p className="error" role="alert">
          {obstacle}
        </p>
      )}
      <footer>
        <button type="button" className="quiet" ref={cancel} disabled={isBusy} onClick={closeHubConfirm}>
          {t('cp_cancel')}
        </button>
        <button
          type="button"
          className="primary"
          aria-busy={isBusy}
          disabled={!canDesignate || !isReady || !isOnline || isBusy || shortage > 0}
          onClick={() => void handleDesignateHub()}
        >
          {confirmText()}
        </button>
      </footer>
    </Dialog>
  );
};
