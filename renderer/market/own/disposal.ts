/** Sells an aircraft, gives it back to its owner, or leases it for another week. */
import { isLeaseTermExpired } from '../../../rules/fleet/lease.ts';
import { getUtcNow } from '../../hub/clock/utcTime.ts';
import { playSfx } from '../../hub/soundEffects.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { refreshMovementProjection } from '../../state/movementProjection.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { showNotice } from '../Notice.tsx';
import { orFailure } from '../receiveAircraft.ts';
import { canRenewLease, sellObstacle } from './ownAircraft.ts';

/** As it is now: the dialog shows it as it was. */
const findCurrent = ({ id }: OwnedAircraft): OwnedAircraft | undefined =>
  usePlayerStore.getState().aircraft.find((aircraft) => aircraft.id === id);

const mayLeave = (aircraft: OwnedAircraft | undefined): string | null =>
  (aircraft && sellObstacle(aircraft, useMissionStore.getState()) === null && aircraft.server_instance_id) || null;

/** Its answer was lost, and the server's state has shown since that it has left. */
const hasLeft = (aircraft: OwnedAircraft): boolean => findCurrent(aircraft) === undefined;

const refuse = (): false => {
  showNotice(t('mkt_sell_err_server'));
  return false;
};

/** True when it is gone. */
export const sellAircraft = async (aircraft: OwnedAircraft): Promise<boolean> => {
  if (hasLeft(aircraft)) return true;
  const instanceId = mayLeave(findCurrent(aircraft));
  if (!instanceId) return refuse();
  const result = await orFailure(window.v1API.aircraftSell(instanceId));
  if (!result.ok) return refuse();
  const { economy, sale } = result.data;
  usePlayerStore.getState().applyServerEconomy(economy);
  refreshMovementProjection();
  playSfx('/sounds/ui/sell_item.mp3');
  const entry = {
    source_key: result.requestId ? `request:${result.requestId}` : null,
    type: 'AIRCRAFT_SELL',
    amount: sale.price,
    balance_after: economy.balance,
    description: `${aircraft.name} (${aircraft.registration || aircraft.reg})`,
    created_at: new Date().toISOString(),
  };
  // The main process has booked it already, under the aircraft's id.
  window.flightLogAPI.addTransaction(entry).catch((error) => console.warn('[MarketTab] ledger', error));
  return true;
};

/** True when it is gone. */
export const returnLease = async (aircraft: OwnedAircraft): Promise<boolean> => {
  if (hasLeft(aircraft)) return true;
  const instanceId = mayLeave(findCurrent(aircraft));
  if (!instanceId) return refuse();
  const result = await orFailure(window.v1API.aircraftReturnLease(instanceId));
  if (!result.ok) return refuse();
  usePlayerStore.getState().reloadFromDb();
  return true;
};

/** True when the lease goes on. One that has been renewed since the player was asked isn't paid for again. */
export const renewLease = async (aircraft: OwnedAircraft): Promise<boolean> => {
  const { lease_due_at } = aircraft;
  const current = findCurrent(aircraft);
  const isSame = current?.lease_due_at && current.lease_due_at === lease_due_at;
  if (current?.lease_due_at && !isSame) return !isLeaseTermExpired(current, getUtcNow());
  if (!isSame || !current.server_instance_id || !canRenewLease(current, useMissionStore.getState(), getUtcNow())) return false;
  const result = await orFailure(window.v1API.aircraftRenewLease(current.server_instance_id, lease_due_at));
  if (!result.ok) {
    showNotice(t('mkt_lease_renew_failed'));
    return false;
  }
  usePlayerStore.getState().applyServerEconomy(result.data.economy);
  refreshMovementProjection();
  return true;
};
