/** Sends aircraft to the workshop and calls them back. What it costs, the server decides. */

import { quoteMaintenance } from '../../rules/fleet/maintenancePrice.ts';
import { selectInstantMaintenanceMechanic } from '../../rules/fleet/mechanics.ts';
import { useStaffStore } from '../employees/staffStore.ts';
import type { Coupon } from '../market/items/useCoupons.ts';
import { formatAircraftLabel, logMaintenanceCancel, logMaintenanceStart } from '../state/eventLogLines.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { grouped } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { noticeMechanic } from './completionNotices.ts';
import { mechanicsFor, readAircraft } from './fleetFacts.ts';
import { playMaintenanceStart } from './hangarSounds.ts';
import { openHangarDialog, showToast } from './hangarStore.ts';
import { completeMaintenanceFromStoredEntry } from './maintenanceCompletion.ts';
import {
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  startedMaintenance,
} from './maintenanceSessions.ts';

/** Hours that show as none. */
const HARDLY_USED_H = 0.5;

export const askForMaintenance = (aircraftId: number): void => {
  const current = readAircraft(aircraftId);
  if (!current || current.aircraft.hub_move_reserved) return;
  const isNeeded = current.facts.maintenance.usedH >= HARDLY_USED_H;
  openHangarDialog(isNeeded ? { kind: 'maintenance', aircraftId } : { kind: 'no maintenance needed' });
};

export interface ChosenCoupons {
  readonly cost: Coupon | null;
  readonly time: Coupon | null;
}

/** Whatever the server could not be told is told to it later. False when it said no. */
const tellIfQueued = (failure: { readonly retryable: boolean } | null): boolean => {
  if (failure?.retryable) showToast(t('hgr_request_queued'), '⏳');
  return Boolean(failure?.retryable);
};

/** False when the aircraft stays where it is. */
export const startMaintenance = async (aircraft: OwnedAircraft, { cost, time }: ChosenCoupons): Promise<boolean> => {
  const { hubIcaos, balance, applyServerEconomy } = usePlayerStore.getState();
  const mechanics = mechanicsFor(aircraft, useStaffStore.getState().employees, hubIcaos[0]);
  const quote = quoteMaintenance(aircraft, mechanics, { cost: cost?.effect ?? 0, time: time?.effect ?? 0 });
  if (quote.cost > balance) {
    showToast(fill(t('hgr_maint_no_balance'), { cost: grouped(quote.cost) }), '💸');
    return false;
  }
  playMaintenanceStart();
  const coupons = { costItemId: cost?.itemId ?? null, timeItemId: time?.itemId ?? null };
  const answer = await window.v1API.maintenanceStart(aircraft.id, coupons).catch(() => null);
  if (!answer?.ok) return tellIfQueued(answer);
  const { session, economy, quote: serverQuote } = answer.data;
  refreshMovementProjection();
  applyServerEconomy(economy);
  const credited = session.instant ? selectInstantMaintenanceMechanic(mechanics, serverQuote.instantChance) : undefined;
  const recorded = recordMaintenanceSession(startedMaintenance(aircraft.id, session), {
    ...{ quote: serverQuote, baseCost: quote.baseCost },
    timeBeforeCouponMin: quoteMaintenance(aircraft, mechanics).minutes,
    ...{ costCouponUsed: cost !== null, timeCouponUsed: time !== null },
    instantMechanic: credited && noticeMechanic(credited),
  });
  logMaintenanceStart(formatAircraftLabel(aircraft), session.duration_sec / 60);
  if (session.instant && recorded) {
    showToast(fill(t('hgr_maint_instant_done'), { name: aircraft.short_name || aircraft.name }), '⚡');
    void completeMaintenanceFromStoredEntry(aircraft.id);
  }
  return true;
};

export const cancelMaintenance = async (aircraft: OwnedAircraft): Promise<void> => {
  const session = readMaintenanceSession(aircraft.id);
  if (!session) return;
  const answer = await window.v1API.maintenanceCancel(session.sessionId).catch(() => null);
  if (!answer?.ok) {
    if (!tellIfQueued(answer)) showToast(t('hgr_maint_cancel_failed'), '⚠️');
    return;
  }
  refreshMovementProjection();
  usePlayerStore.getState().applyServerEconomy(answer.data.economy);
  removeMaintenanceSession(aircraft.id, session.sessionId);
  logMaintenanceCancel(formatAircraftLabel(aircraft));
};
