import { useEffect, useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { isLeaseExpired } from '../../../rules/fleet/lease.ts';
import { useMissionPhase } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { useSelectionEvenIfGone } from '../../state/useSelectionEvenIfGone.ts';
import { dollars } from '../../texts/amounts.ts';
import { getIntlLocale } from '../../texts/language.ts';
import { t } from '../../texts/texts.ts';
import { callAtServerTime } from '../../time/callAtServerTime.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { LabelledGroup } from '../../widgets/LabelledGroup.tsx';
import { LongList } from '../../widgets/LongList.tsx';
import { useMarket } from '../marketStore.ts';
import './own.css';
import { parseServerTimeMs, type ServerMs } from '../../../rules/times.ts';
import { renewLeaseInMarket } from './aircraftSalesAndLeases.ts';
import { LeaseRenewal } from './LeaseRenewal.tsx';
import { canRenewLease, sellObstacle, sellPriceOf } from './ownAircraft.ts';
import { RemainingLife } from './RemainingLife.tsx';
import { SellDialog } from './SellDialog.tsx';

/** Draws the view again when the next lease runs out, because only then can it be renewed. */
const useLeaseDeadlines = (): void => {
  const fleet = usePlayerStore((player) => player.aircraft);
  const [, setPassed] = useState(0);
  const now = getUtcNow();
  const next = Math.min(...fleet.map(({ lease_due_at: due }) => parseServerTimeMs(due ?? '')).filter((due) => due > now));
  useEffect(() => {
    if (!Number.isFinite(next)) return;
    return callAtServerTime(next as ServerMs, () => setPassed((passed) => passed + 1));
  }, [next]);
};

const Lease = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  if (!aircraft.lease_due_at) return null;
  const due = new Date(aircraft.lease_due_at).toLocaleString(getIntlLocale(), { dateStyle: 'medium', timeStyle: 'short' });
  return isLeaseExpired(aircraft, getUtcNow()) ? (
    <small className="error">{t('mkt_lease_expired')}</small>
  ) : (
    <small>
      <b>{t('mkt_lease_badge')}</b> · {t('mkt_lease_due')} {due}
    </small>
  );
};

interface CardProps {
  readonly aircraft: OwnedAircraft;
  readonly onSell: () => void;
  readonly onRenew: () => void;
}

const OwnAircraftCard = ({ aircraft, onSell, onRenew }: CardProps) => {
  const mission = useMissionPhase();
  const isOnline = useServerOnline();
  const type = useMarket(({ catalogue }) => catalogue?.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id));
  const price = sellPriceOf(aircraft, type);
  const obstacle = sellObstacle(aircraft, mission);
  const isLeased = Boolean(aircraft.lease_due_at);
  return (
    <li className="own-aircraft">
      {aircraft.image ? <img src={aircraft.image} alt="" /> : <span />}
      <div>
        <strong>{aircraft.name}</strong>
        <small>
          {aircraft.registration || aircraft.reg} · {aircraft.type} · 📍 {msfsAirportCode(aircraft.parked_icao)}
          {aircraft.status === 'FERRY' && ` · ${t('mkt_status_ferry')}`}
          {aircraft.status === 'DELIVERY' && ` · ${t('mkt_status_delivery')}`}
        </small>
        <Lease aircraft={aircraft} />
        <RemainingLife aircraft={aircraft} />
      </div>
      <LabelledGroup name={`${aircraft.name} ${aircraft.registration || aircraft.reg}`} className="actions">
        {!isLeased && <b>{price === null ? '–' : dollars(price)}</b>}
        {isLeased && (
          <button
            type="button"
            className="quiet"
            disabled={!isOnline || !canRenewLease(aircraft, mission, getUtcNow())}
            onClick={onRenew}
          >
            {t('mkt_lease_renew_btn')}
          </button>
        )}
        <button type="button" className="quiet" disabled={obstacle !== null} onClick={onSell}>
          {t(obstacle ?? (isLeased ? 'mkt_return_btn' : 'mkt_sell_btn'))}
        </button>
      </LabelledGroup>
    </li>
  );
};

interface Question {
  readonly aircraftId: number;
  /**
   * The end of the lease, if the player is asked whether to renew it. Null when the player is asked about selling or returning
   * the aircraft.
   */
  readonly leaseDueAt: string | null;
}

const renew = async (id: number, dueAt: string) => ((await renewLeaseInMarket(id, dueAt)) ? null : '');

export const OwnAircraftView = () => {
  useLeaseDeadlines();
  const fleet = usePlayerStore((player) => player.aircraft);
  const [asked, setAsked] = useState<Question | null>(null);
  const listed = fleet.find(({ id }) => id === asked?.aircraftId);
  // A returned aircraft has left `fleet`, but the dialog still shows it to confirm the return.
  const aircraft = useSelectionEvenIfGone(asked?.aircraftId ?? null, listed);
  const close = () => setAsked(null);
  return (
    <div className="trade-list">
      {fleet.length === 0 && (
        <p className="trade-empty">
          <span aria-hidden>✈</span>
          {t('mkt_sell_no_aircraft')}
        </p>
      )}
      <ul className="own-fleet">
        <LongList rows={fleet}>
          {(each) => (
            <OwnAircraftCard
              key={each.id}
              aircraft={each}
              onSell={() => setAsked({ aircraftId: each.id, leaseDueAt: null })}
              onRenew={() => setAsked({ aircraftId: each.id, leaseDueAt: each.lease_due_at })}
            />
          )}
        </LongList>
      </ul>
      {aircraft && asked?.leaseDueAt === null && <SellDialog aircraft={aircraft} onClose={close} />}
      {listed && asked?.leaseDueAt && <LeaseRenewal aircraft={listed} dueAt={asked.leaseDueAt} renew={renew} onClose={close} />}
    </div>
  );
};
