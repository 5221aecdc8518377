import type { ReactNode } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { DisplayedAircraftStatus } from '../../rules/fleet/aircraftActions.ts';
import type { AircraftStatus } from '../../rules/records/aircraft.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { getAiSearchFerryMessage } from '../state/eventLogLines.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { showAircraftOnMap } from '../state/placeToShowOnMap.ts';
import { useEconomyEnabled } from '../state/serverAndSimulatorStatus.ts';
import { fillDuration, formatMmSs } from '../texts/durations.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { useNow, useUtcNow } from '../time/useNow.ts';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { openLeaseRenewalDialog, setAutonomousFlightsAllowed } from './crewFlightsAndLeaseRenewal.ts';

const statusTexts: Readonly<Record<AircraftStatus, TextKey>> = {
  대기중: 'hgr_status_idle',
  미션중: 'hgr_status_mission',
  정비중: 'hgr_status_maint',
  FERRY: 'hgr_ferry',
  DELIVERY: 'hgr_delivery',
};

/** Translates an aircraft's status, which the save keeps in Korean. */
export const getStatusText = (status: AircraftStatus): string => (statusTexts[status] ? t(statusTexts[status]) : status);

const blue = '#4a90d9';
const statusColors: Readonly<Record<AircraftStatus, string>> = {
  대기중: '#1a8a3a',
  미션중: blue,
  정비중: '#f39c12',
  FERRY: blue,
  DELIVERY: blue,
};

const tinted = (color: string) => ({ className: 'chip tinted', style: toTintStyle(color) });

export const StatusChip = ({ status, children }: { readonly status: AircraftStatus; readonly children: ReactNode }) => (
  <span {...tinted(statusColors[status] ?? '#8a9ab0')}>{children}</span>
);

const searchTexts: Readonly<Record<string, TextKey>> = {
  searching: 'hgr_ai_searching',
  waiting: 'hgr_ai_search_waiting',
  candidate: 'hgr_ai_preparing',
  ready: 'hgr_ai_preparing',
};

const formatDelivery = (left: number): string =>
  left > 0 ? fillDuration('hgr_delivery_eta', left / 60_000) : t('hgr_delivery_landing');

interface CountdownProps {
  readonly until: string;
  readonly format?: (leftMs: number) => string;
}

const Countdown = ({ until, format = formatMmSs }: CountdownProps) => {
  const now = useUtcNow(1000);
  return <span className="countdown">{format(parseServerTimeMs(until) - now)}</span>;
};

const TakeOffCountdown = ({ until }: { readonly until: string }) => {
  const left = Math.ceil((Date.parse(until) - useNow(1000)) / 1000);
  // When the countdown is over, the crew still has to find a mission, and it looks for one only while the player flies.
  const text = left > 0 ? fill(t('hgr_dispatch_countdown'), { n: left }) : t('hgr_ai_search_waiting');
  return <span className="countdown">{text}</span>;
};

interface MovingProps {
  readonly aircraft: OwnedAircraft;
  readonly sign: string;
  readonly color?: string;
  readonly until?: string | null;
  readonly format?: CountdownProps['format'];
  readonly to?: string | null;
}

/** Shows where a moving aircraft goes, and when it arrives. A click shows the aircraft on the map. */
const Moving = ({ aircraft, sign, color = blue, until, format, to }: MovingProps) => (
  <>
    {to && <span className="countdown">{msfsAirportCode(to)} · </span>}
    {until && <Countdown until={until} {...(format && { format })} />}
    <button
      type="button"
      {...tinted(color)}
      title={getAiSearchFerryMessage(aircraft) ?? undefined}
      onClick={() => showAircraftOnMap(aircraft.id)}
    >
      {sign}
    </button>
  </>
);

const Dispatch = ({
  aircraft,
  news,
}: {
  readonly aircraft: OwnedAircraft;
  readonly news: DisplayedAircraftStatus & { kind: 'dispatch' };
}) => {
  const { isApproved, isUsable, until } = news;
  return (
    <>
      {until ? <TakeOffCountdown until={until} /> : <span className="countdown">{t('hgr_standby_lbl')}</span>}
      <label className="dispatch" title={isUsable ? undefined : t('hgr_capt_fo_missing')}>
        <input
          type="checkbox"
          checked={isApproved}
          disabled={!isUsable}
          onChange={({ target }) => setAutonomousFlightsAllowed(aircraft.id, target.checked)}
        />
        ✈ {t('hgr_dispatch_btn')}
      </label>
    </>
  );
};

const RenewLease = ({ id }: OwnedAircraft) => {
  const isReady = useEconomyEnabled();
  return (
    <ServerButton className="act strong" disabled={!isReady} onClick={() => openLeaseRenewalDialog(id)}>
      {t('mkt_lease_renew_btn')}
    </ServerButton>
  );
};

/** Shows what the aircraft does now, and for how long. */
export const AircraftActivity = ({
  aircraft,
  news,
}: {
  readonly aircraft: OwnedAircraft;
  readonly news: DisplayedAircraftStatus;
}) => {
  switch (news.kind) {
    case 'lease over':
      return <RenewLease {...aircraft} />;
    case 'awaits hub return':
      return <span className="chip">{t('hgr_hub_return_pending')}</span>;
    case 'dispatch':
      return <Dispatch aircraft={aircraft} news={news} />;
    case 'hub move':
      return <Moving aircraft={aircraft} sign={t('hgr_status_moving')} color="#e74c3c" until={news.until} />;
    case 'ferry':
      return <Moving aircraft={aircraft} sign={t('hgr_ferry')} until={news.until} to={news.to} />;
    case 'delivery':
      return <Moving aircraft={aircraft} sign={t('hgr_delivery')} until={news.until} format={formatDelivery} />;
    case 'in flight':
      return <Moving aircraft={aircraft} sign={`✈ ${t('hgr_tab_onair')}`} />;
    case 'status':
      return <StatusChip status={news.status}>{getStatusText(news.status)}</StatusChip>;
    case 'search':
      return <span className="chip">{t(searchTexts[news.phase ?? ''] ?? 'hgr_status_idle')}</span>;
  }
};
