/** Sells an aircraft, returns a leased one, or renews its lease for another week. */
import { hasLeaseBeenRenewed } from '../../../rules/fleet/lease.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { bookCash } from '../../state/cashBook.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../../state/playerStore.ts';
import { applyServerAnswer, settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { updateCompanyFromServer } from '../../state/updateCompanyFromServer.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { showNoticeIfTradeFailed } from '../tradeNotices.ts';
import { canRenewLease, sellObstacle } from './ownAircraft.ts';

const mayLeave = (aircraft: OwnedAircraft | undefined): string | null =>
  (aircraft && sellObstacle(aircraft, useMissionStore.getState()) === null && aircraft.server_instance_id) || null;

/** Whether the aircraft isn't in the fleet any more. A late answer might have removed it. */
const hasLeft = (aircraft: OwnedAircraft): boolean => findAircraft(aircraft.id) === undefined;

type Sold = ServerReplyData<'POST /v1/aircraft/sell'>;

/** Books a sale, and returns `description`: the aircraft's name and registration, which the save no longer holds. */
export const receiveAircraftSaleAnswer = async (data: Sold, answer: V1Success<Sold>, description = ''): Promise<string> => {
  applyServerAnswer(data);
  playSfx('/sounds/ui/sell_item.mp3');
  await bookCash(answer, { type: 'AIRCRAFT_SELL', amount: data.sale.price, description });
  return description;
};

/** A refusal means that the page is out of date, so its stores are refreshed before the player reads the reason. */
const refuse = async (text: TextKey): Promise<string> => {
  await updateCompanyFromServer();
  return t(text);
};

const refuseSale = () => refuse('mkt_sell_err_server');

/**
 * Calls `ask` to sell or return the aircraft. `ask` returns null, or why that failed. The result is true when the aircraft has
 * left the fleet.
 */
const letGo = async (aircraft: OwnedAircraft, ask: (instanceId: string) => Promise<string | null>): Promise<boolean> => {
  if (hasLeft(aircraft)) return true;
  const instanceId = mayLeave(findAircraft(aircraft.id));
  const reason = instanceId ? await ask(instanceId) : t('mkt_sell_err_server');
  return hasLeft(aircraft) || showNoticeIfTradeFailed(reason);
};

export const sellAircraft = (aircraft: OwnedAircraft): Promise<boolean> =>
  letGo(aircraft, (instanceId) => {
    const description = `${aircraft.name} (${aircraft.registration || aircraft.reg})`;
    const receive = (data: Sold, answer: V1Success<Sold>) => receiveAircraftSaleAnswer(data, answer, description);
    return settleAndExplainFailure(window.v1API.aircraftSell(instanceId), receive, refuseSale);
  });

export const returnLease = (aircraft: OwnedAircraft): Promise<boolean> =>
  letGo(aircraft, (instanceId) =>
    settleAndExplainFailure(window.v1API.aircraftReturnLease(instanceId), usePlayerStore.getState().reloadFromDb, refuseSale),
  );

/**
 * Returns true when the lease is renewed. If it was already renewed after the player was asked, the company doesn't pay again.
 */
export const renewLeaseInMarket = async (id: number, dueAt: string): Promise<boolean> => {
  const isRenewed = () => hasLeaseBeenRenewed(findAircraft(id), dueAt, getUtcNow());
  if (isRenewed()) return true;
  const current = findAircraft(id);
  if (current?.lease_due_at !== dueAt || !current.server_instance_id) return false;
  if (!canRenewLease(current, useMissionStore.getState(), getUtcNow())) return false;
  const renewal = window.v1API.aircraftRenewLease(current.server_instance_id, dueAt);
  const reason = await settleAndExplainFailure(renewal, applyServerAnswer, () => refuse('mkt_lease_renew_failed'));
  return isRenewed() || showNoticeIfTradeFailed(reason);
};
