/** Lets hired crews fly by themselves once the player approves it, and once the lease of their aircraft is paid. */
import { canRenewPlayerLease } from '../../rules/fleet/aircraftActions.ts';
import { hasLeaseBeenRenewed, isLeaseTermExpired } from '../../rules/fleet/lease.ts';
import type { V1Success } from '../../rules/records/server/callResult.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, findAircraftByServerId } from '../state/playerStore.ts';
import { applyServerAnswer, settleAndExplainFailure } from '../state/serverAnswers.ts';
import { continueAfterAnswer, type StepOutcome } from '../state/stepsAfterAnswer.ts';
import { updateCompanyFromServer } from '../state/updateCompanyFromServer.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { findDispatchObstacle, readAircraftFactsById } from './aircraftCrewAndMaintenance.ts';
import { transitionAircraftState } from './fleetActions.ts';
import { changeAircraftStateWithToast } from './fleetMoves.ts';
import { openHangarDialog, showToast } from './hangarStore.ts';

const overdueText = (aircraft: OwnedAircraft): string => fill(t('evlog_alert_maint'), { ac: formatAircraftLabel(aircraft) });

const changeApproval = (id: number, isApproved: boolean): void => {
  changeAircraftStateWithToast(id, isApproved ? 'USER_APPROVE_DISPATCH' : 'USER_CANCEL_DISPATCH', null, 'hgr_dispatch_failed');
};

/**
 * Allows the crew to fly by itself, or forbids it again. The crew is allowed to fly only if maintenance and lease are in order.
 */
export const setAutonomousFlightsAllowed = (id: number, isApproved: boolean): void => {
  const current = readAircraftFactsById(id);
  if (!current || (isApproved && !current.facts.hasDispatchCrew)) return;
  const { aircraft } = current;
  const obstacle = isApproved ? findDispatchObstacle(aircraft) : null;
  if (!obstacle) {
    changeApproval(id, isApproved);
    return;
  }
  // An approval from before the end of the lease is withdrawn. With it, the aircraft couldn't be returned.
  if (aircraft.ai_status === 'DISPATCH_COUNTDOWN') changeApproval(id, false);
  if (obstacle === 'maintenance') showToast(overdueText(aircraft), '🔧');
  else if (aircraft.lease_due_at) {
    openHangarDialog({ kind: 'lease', aircraftId: id, dueAt: aircraft.lease_due_at, forDispatch: true });
  }
};

export const openLeaseRenewalDialog = (id: number): void => {
  const current = readAircraftFactsById(id);
  const dueAt = current?.aircraft.lease_due_at;
  if (!dueAt || !canRenewPlayerLease(current.facts, getUtcNow())) return;
  openHangarDialog({ kind: 'lease', aircraftId: id, dueAt, forDispatch: false });
};

/** Lets the crew fly by itself after the lease has been renewed, if nothing else is in the way. */
export const approveFlightsAfterLeaseRenewal = async (instanceId: string): Promise<StepOutcome> => {
  const current = readAircraftFactsById(findAircraftByServerId(instanceId)?.id ?? 0);
  if (!current) return null;
  const { aircraft, facts } = current;
  const { id, ai_status } = aircraft;
  const isFree = !(facts.isPlayers || facts.hasCrewMission || aircraft.hub_move_reserved) && facts.hasDispatchCrew;
  const obstacle = findDispatchObstacle(aircraft);
  if (!isFree || obstacle === 'lease') return null;
  if (obstacle === 'maintenance') return overdueText(aircraft);
  try {
    if (ai_status === 'IDLE') transitionAircraftState(id, 'FORCE_AWAITING_APPROVAL');
    if (ai_status === 'IDLE' || ai_status === 'AWAITING_APPROVAL') transitionAircraftState(id, 'USER_APPROVE_DISPATCH');
    return null;
  } catch (error) {
    console.warn('[hangar] dispatch', error);
    return t('hgr_dispatch_failed');
  }
};

/**
 * Renews the lease that ended at `dueAt`, unless a newer lease has replaced it. Returns null when the lease continues, otherwise
 * the reason why it doesn't.
 */
export const renewLeaseInHangar = async (id: number, dueAt: string, forDispatch: boolean): Promise<string | null> => {
  const failed = t('mkt_lease_renew_failed');
  const current = readAircraftFactsById(id);
  const instanceId = current?.aircraft.server_instance_id;
  const now = getUtcNow();
  const isSame = current?.aircraft.lease_due_at === dueAt && isLeaseTermExpired(current.aircraft, now);
  const mayRenew = current && (forDispatch ? current.facts.hasDispatchCrew : canRenewPlayerLease(current.facts, now));
  if (!isSame || !instanceId || !mayRenew) return failed;
  const next = forDispatch ? ({ kind: 'DISPATCH', aircraft: instanceId } as const) : undefined;
  const receive = async (data: object, answer: V1Success): Promise<void> => {
    try {
      applyServerAnswer(data);
      const rest = await continueAfterAnswer(answer, 'DISPATCH', ({ aircraft }) => approveFlightsAfterLeaseRenewal(aircraft));
      if (rest) showToast(rest, '⚠️');
    } catch (error) {
      // An error here doesn't count as a failure: the lease has been renewed, and the player can still allow the crew to fly.
      console.warn('[hangar] dispatch', error);
    }
  };
  const reason = await settleAndExplainFailure(window.v1API.aircraftRenewLease(instanceId, dueAt, next), receive, async () => {
    await updateCompanyFromServer();
    return failed;
  });
  if (reason !== failed || !hasLeaseBeenRenewed(findAircraft(id), dueAt, getUtcNow())) return reason;
  // The server has refused the request, but it had already renewed the lease by itself. So the crew can be allowed to fly.
  const rest = forDispatch ? await approveFlightsAfterLeaseRenewal(instanceId) : null;
  if (rest) showToast(rest, '⚠️');
  return null;
};
