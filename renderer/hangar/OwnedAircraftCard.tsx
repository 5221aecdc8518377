import { memo } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { type AvailableAircraftActions, findAircraftActions } from '../../rules/fleet/aircraftActions.ts';
import { formatLeaseRemaining } from '../../rules/fleet/lease.ts';
import { quoteMaintenance } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { relocationWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { isWishOpen, useOpenRequests } from '../state/openRequests.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { formatHhMm } from '../texts/durations.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { LabelledGroup } from '../widgets/LabelledGroup.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { CrewLine } from './CrewLine.tsx';
import './ownedAircraftCard.css';
import { useNow, useUtcNow } from '../time/useNow.ts';
import { AircraftActivity } from './AircraftActivity.tsx';
import { AsyncButton } from './AsyncButton.tsx';
import { findAvailableMechanics, useOwnedAircraftFacts } from './aircraftCrewAndMaintenance.ts';
import { useAircraftLocation } from './aircraftLocation.ts';
import { useMaintenanceStore } from './aircraftMaintenanceSessions.ts';
import { cancelMissionSearch, changeAircraftStateWithToast, openMoveAircraftToHubDialog } from './fleetMoves.ts';
import { Gauge } from './Gauge.tsx';
import { openHangarDialog, showAircraftDetails } from './hangarStore.ts';
import { cancelRunningMaintenance, openMaintenanceDialog } from './maintenanceStart.ts';

type Facts = ReturnType<typeof useOwnedAircraftFacts>;

const MINUTE_MS = 60_000;

const Lease = ({ lease_due_at }: OwnedAircraft) => {
  const left = formatLeaseRemaining(lease_due_at, getUtcNow());
  return left ? <span title={t('hgr_lease_remaining')}>⏳ {left}</span> : null;
};

const Portrait = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => (
  <figure>
    <span className="type-name">{aircraft.short_name}</span>
    {aircraft.image.startsWith('/') ? <img src={aircraft.image} alt="" /> : <b>{aircraft.image || '✈'}</b>}
    <figcaption>
      <strong>{aircraft.registration || aircraft.reg}</strong>
      <span>{aircraft.category}</span>
      {aircraft.lease_due_at && <Lease {...aircraft} />}
    </figcaption>
  </figure>
);

/** Shows where the aircraft's hired crew flies, what the mission pays, and how long it still takes. */
const CrewMission = ({ crewMission }: Pick<Facts, 'crewMission'>) => {
  if (!crewMission) return null;
  const { to_icao, reward, elapsed_sec, total_sec } = crewMission;
  const ete = formatHhMm((total_sec - elapsed_sec) / 60).padStart(5, '0');
  const rewardLabel = t('evlog_ai_reward_label')
    .replace(/\$\{amt\}/, '')
    .trim();
  return (
    <p className="earning">
      {t('hgr_onair_dest')} {msfsAirportCode(to_icao)} · {rewardLabel} <b>{dollars(Math.round(reward))}</b> · {t('hgr_onair_ete')}{' '}
      {ete}
    </p>
  );
};

const conditionOf = (pct: number, isOverdue: boolean): string => {
  if (isOverdue || pct <= 20) return 'poor';
  return pct <= 50 ? 'fair' : 'good';
};

interface ConditionProps {
  readonly aircraft: OwnedAircraft;
  readonly facts: Facts;
  readonly isStartable: boolean;
}

/** Shows the hours since the last maintenance. If the next maintenance can begin now, also shows what it costs. */
const Condition = ({ aircraft, facts, isStartable }: ConditionProps) => {
  const { usedH, intervalH, pct, overdue } = facts.maintenance;
  const { cost, minutes } = quoteMaintenance(aircraft, findAvailableMechanics(aircraft, facts.employees, facts.hubIcao));
  return (
    <p className={`upkeep ${conditionOf(pct, overdue)}`}>
      <Gauge share={pct / 100} />
      {overdue && '⚠ '}
      {fill(t('hgr_maint_hours'), { used: Math.round(usedH), interval: intervalH })}
      {isStartable && <span> · {fill(t('hgr_maint_cost_time'), { cost: formatNumber(cost), min: minutes })}</span>}
    </p>
  );
};

const Workshop = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const session = useMaintenanceStore(({ maintenanceSessions }) => maintenanceSessions[aircraft.id]);
  const isOnline = useServerOnline();
  useNow(1000);
  if (!session) return null;
  const left = session.totalMs - (getUtcNow() - session.startMs);
  return (
    <>
      <span className="countdown">{fill(t('hgr_maint_active'), { n: Math.max(1, Math.ceil(left / 60_000)) })}</span>
      <AsyncButton
        label={t('hgr_cancel')}
        disabled={!isOnline}
        title={isOnline ? undefined : t('srv_action_locked')}
        onAct={() => cancelRunningMaintenance(aircraft)}
      />
    </>
  );
};

/**
 * Whether the server still has to answer a request to move the aircraft. `isWishOpen` can't find requests to relocate it, because
 * their bodies aren't stored.
 */
const useIsMoveOpen = ({ server_instance_id }: OwnedAircraft, { crewMission }: Facts): boolean =>
  useOpenRequests(
    (open) =>
      open.requests.some(({ fingerprint }) => relocationWishFormat.read(fingerprint)?.instanceId === server_instance_id) ||
      isWishOpen(open, 'POST /v1/ai-missions/return-hub', crewMission?.server_session_id ?? null),
  );

interface ActionsProps {
  readonly aircraft: OwnedAircraft;
  readonly facts: Facts;
  readonly actions: AvailableAircraftActions;
}

const Actions = ({ aircraft, facts, actions }: ActionsProps) => {
  const { id } = aircraft;
  const { maintenance, canCancelWait, canCancelSearch, ferry, hubMove } = actions;
  const isMoveOpen = useIsMoveOpen(aircraft, facts);
  return (
    <div className="actions">
      {maintenance === 'running' && <Workshop aircraft={aircraft} />}
      {canCancelWait && (
        <button
          type="button"
          className="act"
          onClick={() =>
            changeAircraftStateWithToast(
              id,
              'CANCEL_WAIT_AFTER_MISSION',
              ['hgr_toast_wait_after_mission_cancelled', '✓'],
              'hgr_wait_after_mission_cancel_failed',
            )
          }
        >
          {t('hgr_cancel_wait_after_mission')}
        </button>
      )}
      {canCancelSearch && (
        <AsyncButton label={t('hgr_cancel_search')} disabled={isMoveOpen} onAct={() => cancelMissionSearch(aircraft)} />
      )}
      {ferry && (
        <ServerButton
          className="act"
          disabled={ferry !== 'possible' || isMoveOpen}
          onClick={() => openHangarDialog({ kind: 'ferry', aircraftId: id })}
        >
          Ferry
        </ServerButton>
      )}
      {hubMove === 'possible' && (
        <button
          type="button"
          className="act"
          disabled={isMoveOpen}
          aria-busy={isMoveOpen}
          onClick={() => openMoveAircraftToHubDialog(id)}
        >
          {t(isMoveOpen ? 'map_move_pending' : 'hgr_move_to_hub')}
        </button>
      )}
      {hubMove === 'reserved' && (
        <button
          type="button"
          className="act"
          onClick={() =>
            changeAircraftStateWithToast(id, 'CANCEL_HUB_MOVE_RESERVE', ['hgr_toast_cancelled', '❌'], 'hgr_hub_cancel_pending')
          }
        >
          {t('hgr_hub_reserved')}
        </button>
      )}
      {maintenance === 'possible' && (
        <ServerButton className="act" onClick={() => openMaintenanceDialog(id)}>
          {t('hgr_maint_start')}
        </ServerButton>
      )}
    </div>
  );
};

/**
 * Shows one aircraft. A click on the card opens the aircraft's details, unless it hits a button. `memo` keeps cards from being
 * drawn again when only their order changes.
 */
export const OwnedAircraftCard = memo(({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const facts = useOwnedAircraftFacts(aircraft);
  const location = useAircraftLocation(aircraft, facts);
  // For a leased aircraft, `now` changes each minute, because the end of the lease changes what the player can do.
  const now = useUtcNow(aircraft.lease_due_at ? MINUTE_MS : null);
  const actions = findAircraftActions(facts, now);
  const { name, lease_due_at, lease_weekly_fee, hub_visited, ai_status } = aircraft;
  return (
    <li className={facts.isPlayers ? 'fleet-card own' : 'fleet-card'}>
      <button type="button" className="open" aria-label={name} onClick={() => showAircraftDetails(aircraft.id)} />
      <Portrait aircraft={aircraft} />
      <div className="about">
        <h2>
          {name}
          {lease_due_at && (
            <small className="lease-fee">
              L{lease_weekly_fee !== null && ` · ${fill(t('mkt_lease_btn'), { price: dollars(lease_weekly_fee) })}`}
            </small>
          )}
        </h2>
        <CrewLine aircraft={aircraft} employees={facts.employees} isPlayers={facts.isPlayers} />
        <p className="location">
          {location}
          {ai_status === 'GROUNDED' && <span className="missing"> ⚠ {t('hgr_detail_life')} 0h</span>}
          {hub_visited === 0 && !facts.isOnAir && <span className="missing"> {t('hgr_hub_not_visited')}</span>}
        </p>
        {facts.isOnAir && !facts.isPlayers && <CrewMission crewMission={facts.crewMission} />}
        <Condition aircraft={aircraft} facts={facts} isStartable={actions.maintenance === 'possible'} />
      </div>
      <LabelledGroup name={`${name} ${aircraft.registration ?? ''}`} className="doing">
        <div className="news">{actions.news && <AircraftActivity aircraft={aircraft} news={actions.news} />}</div>
        <Actions aircraft={aircraft} facts={facts} actions={actions} />
      </LabelledGroup>
    </li>
  );
});
