import { useState } from 'react';
import { quoteMaintenance } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import { CouponChooser } from '../market/items/CouponChooser.tsx';
import { findCoupon, useOwnedCoupons } from '../market/items/useOwnedCoupons.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useEconomyEnabled } from '../state/serverAndSimulatorStatus.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { formatTimeOfDay } from '../time/useCurrentMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { findAvailableMechanics } from './aircraftCrewAndMaintenance.ts';
import { closeHangarDialog } from './hangarStore.ts';
import { isTooExpensive, startMaintenance } from './maintenanceStart.ts';

const describeSaving = (effect: number): string => `-${Math.round(effect * 100)}%`;

/**
 * Returns the time by which the player must depart with this aircraft for a competitive contract, or null without such a
 * contract.
 */
const contractDeadline = (mission: ActiveMission | null, { id }: OwnedAircraft): ServerMs | null =>
  mission?.selectedAircraftId === id && isCompetitivePreDeparture(mission)
    ? parseServerTimeMs(mission.competitiveDepartureDeadlineAt ?? '')
    : null;

/** Shows what the maintenance costs and how long it takes, with the coupons that the player chooses. */
export const MaintenanceDialog = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const coupons = useOwnedCoupons('[maintenance] inventory refresh failed');
  const [costId, setCostId] = useState<string | null>(null);
  const [timeId, setTimeId] = useState<string | null>(null);
  const chosen = { cost: findCoupon(coupons, costId), time: findCoupon(coupons, timeId) };
  const [progress, setProgress] = useState<'asking' | 'busy' | 'failed'>('asking');
  const isReady = useEconomyEnabled();
  const balance = usePlayerStore((player) => player.balance);
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  const mechanics = findAvailableMechanics(
    aircraft,
    useStaffStore((staff) => staff.employees),
    hub,
  );
  const effects = { cost: chosen.cost?.effect ?? 0, time: chosen.time?.effect ?? 0 };
  const { cost, minutes } = quoteMaintenance(aircraft, mechanics, effects);
  const lapsesAt = useMissionStore(({ activeMission }) => contractDeadline(activeMission, aircraft));
  const isBusy = progress === 'busy';
  const isPoor = isTooExpensive(cost, balance);
  const couponField = { none: t('hgr_coupon_none'), coupons, describe: describeSaving };
  const title = fill(t('hgr_coupon_title'), { name: aircraft.short_name || aircraft.name });

  const start = async () => {
    setProgress('busy');
    if (await startMaintenance(aircraft, chosen)) closeHangarDialog();
    else setProgress('failed');
  };
  return (
    <Dialog label={title} onDismiss={isBusy ? undefined : closeHangarDialog}>
      <h2>{title}</h2>
      <p>{t('hgr_maint_confirm_question')}</p>
      <CouponChooser
        label={t('hgr_coupon_cost')}
        effectType="MAINT_COST_DISCOUNT"
        chosen={costId}
        {...couponField}
        onChoose={setCostId}
      />
      <CouponChooser
        label={t('hgr_coupon_time')}
        effectType="MAINT_TIME_DISCOUNT"
        chosen={timeId}
        {...couponField}
        onChoose={setTimeId}
      />
      <dl>
        <dt>{t('hgr_coupon_cost_lbl')}</dt>
        <dd>{dollars(cost)}</dd>
        <dt>{t('hgr_coupon_time_lbl')}</dt>
        <dd>
          {minutes}
          {t('hgr_unit_min')}
        </dd>
      </dl>
      {lapsesAt !== null && getUtcNow() + minutes * 60_000 >= lapsesAt && (
        <p className="error">{fill(t('hgr_maint_contract'), { time: formatTimeOfDay(lapsesAt) })}</p>
      )}
      {isPoor && <p className="error">{fill(t('hgr_maint_no_balance'), { cost: formatNumber(cost) })}</p>}
      {progress === 'failed' && !isPoor && (
        <p className="error" role="alert">
          {t('hgr_maint_start_failed')}
        </p>
      )}
      <footer>
        <button type="button" className="quiet" disabled={isBusy} onClick={closeHangarDialog}>
          {t('hgr_cancel')}
        </button>
        <ServerButton className="primary" disabled={isBusy || isPoor || !isReady} onClick={() => void start()}>
          {t('hgr_coupon_confirm')}
        </ServerButton>
      </footer>
    </Dialog>
  );
};
