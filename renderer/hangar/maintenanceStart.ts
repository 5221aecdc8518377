/** Starts and cancels maintenance. The server decides what it costs. */

import { selectInstantMaintenanceMechanic } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { quoteMaintenance } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import type { Coupon } from '../market/items/useOwnedCoupons.ts';
import { toMechanicInNotice } from '../state/aircraftMaintenanceNotices.ts';
import { logMaintenanceCancel, logMaintenanceStart } from '../state/eventLogLines.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { applyServerAnswer } from '../state/serverAnswers.ts';
import { isWishStored, settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { findAvailableMechanics, readAircraftFactsById } from './aircraftCrewAndMaintenance.ts';
import {
  type MaintenanceDetails,
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  toStartedMaintenance,
} from './aircraftMaintenanceSessions.ts';
import { playMaintenanceStart } from './hangarSounds.ts';
import { openHangarDialog, showRequestQueued, showToast } from './hangarStore.ts';
import { completeMaintenanceFromStoredEntry } from './maintenanceCompletion.ts';

/** If an aircraft has flown fewer hours than this since its last maintenance, it needs none, and the hangar shows 0 hours. */
const HARDLY_USED_H = 0.5;

export const openMaintenanceDialog = (aircraftId: number): void => {
  const current = readAircraftFactsById(aircraftId);
  if (!current || current.aircraft.hub_move_reserved) return;
  const isNeeded = current.facts.maintenance.usedH >= HARDLY_USED_H;
  openHangarDialog(isNeeded ? { kind: 'maintenance', aircraftId } : { kind: 'no maintenance needed' });
};

interface ChosenCoupons {
  readonly cost: Coupon | null;
  readonly time: Coupon | null;
}

/** Even a company in debt can have maintenance that costs nothing. */
export const isTooExpensive = (cost: number, balance: number): boolean => cost > 0 && cost > balance;

/** Returns true when the maintenance has started, or will as soon as the server answers. */
export const startMaintenance = async (aircraft: OwnedAircraft, { cost, time }: ChosenCoupons): Promise<boolean> => {
  const { hubIcaos, balance } = usePlayerStore.getState();
  const mechanics = findAvailableMechanics(aircraft, useStaffStore.getState().employees, hubIcaos[0]);
  const quote = quoteMaintenance(aircraft, mechanics, { cost: cost?.effect ?? 0, time: time?.effect ?? 0 });
  if (isTooExpensive(quote.cost, balance)) {
    showToast(fill(t('hgr_maint_no_balance'), { cost: formatNumber(quote.cost) }), '💸');
    return false;
  }
  playMaintenanceStart();
  const coupons = { costItemId: cost?.itemId ?? null, timeItemId: time?.itemId ?? null };
  const reckoned = {
    baseCost: quote.baseCost,
    timeBeforeCouponMin: quoteMaintenance(aircraft, mechanics).minutes,
    costCouponUsed: cost !== null,
    timeCouponUsed: time !== null,
  };
  return settle(window.v1API.maintenanceStart(aircraft.id, coupons), {
    done: (started) => {
      receiveMaintenanceAnswer(aircraft.id, started, reckoned);
      return true;
    },
    refused: () => false,
    unanswered: (failure) => isWishStored(failure) && showRequestQueued(),
  });
};

type Started = Pick<ServerReplyData<'POST /v1/maintenance/start'>, 'session' | 'economy' | 'quote'>;

/**
 * Applies the server's answer to the start of maintenance. `reckoned` holds what the page computed before it sent the request. It
 * is empty when the answer came late.
 */
export const receiveMaintenanceAnswer = (localId: number, started: Started, reckoned: MaintenanceDetails = {}): void => {
  const { session, quote } = started;
  applyServerAnswer(started);
  const { aircraft: fleet, hubIcaos } = usePlayerStore.getState();
  const aircraft = fleet.find(({ id }) => id === localId);
  if (!aircraft) return;
  const mechanics = findAvailableMechanics(aircraft, useStaffStore.getState().employees, hubIcaos[0]);
  const credited = session.instant ? selectInstantMaintenanceMechanic(mechanics, quote.instantChance) : undefined;
  const details = { ...reckoned, quote, instantMechanic: credited && toMechanicInNotice(credited) };
  const recorded = recordMaintenanceSession(toStartedMaintenance(localId, session), details);
  logMaintenanceStart(formatAircraftLabel(aircraft), session.duration_sec / 60);
  if (!session.instant || !recorded) return;
  showToast(fill(t('hgr_maint_instant_done'), { name: aircraft.short_name || aircraft.name }), '⚡');
  void completeMaintenanceFromStoredEntry(localId);
};

export const cancelRunningMaintenance = async (aircraft: OwnedAircraft): Promise<void> => {
  const session = readMaintenanceSession(aircraft.id);
  if (!session) return;
  const fail = () => showToast(t('hgr_maint_cancel_failed'), '⚠️');
  await settle<ServerReplyData<'POST /v1/maintenance/cancel'>, unknown>(window.v1API.maintenanceCancel(session.sessionId), {
    done: ({ economy }) => receiveCancellationAnswer(aircraft.id, session.sessionId, economy),
    refused: fail,
    unanswered: (failure) => (isWishStored(failure) ? showRequestQueued() : fail()),
  });
};

export const receiveCancellationAnswer = (localId: number, sessionId: string, economy: ServerEconomy): void => {
  applyServerAnswer({ economy });
  removeMaintenanceSession(localId, sessionId);
  const aircraft = findAircraft(localId);
  if (aircraft) logMaintenanceCancel(formatAircraftLabel(aircraft));
};
