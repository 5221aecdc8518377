/** Sells an aircraft, gives it back to its owner, or leases it for another week. */
import { isLeaseTermExpired } from '../../../rules/fleet/lease.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import type { V1Success } from '../../../rules/records/server/result.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { bookCash } from '../../state/cashBook.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { doneOrReason, takeOver } from '../../state/serverAnswers.ts';
import { t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { isDoneOrTold } from '../Notice.tsx';
import { canRenewLease, sellObstacle } from './ownAircraft.ts';

/** As it is now: the dialog shows it as it was. */
const findCurrent = ({ id }: OwnedAircraft): OwnedAircraft | undefined =>
  usePlayerStore.getState().aircraft.find((aircraft) => aircraft.id === id);

const mayLeave = (aircraft: OwnedAircraft | undefined): string | null =>
  (aircraft && sellObstacle(aircraft, useMissionStore.getState()) === null && aircraft.server_instance_id) || null;

/** Perhaps by an answer that came late. */
const hasLeft = (aircraft: OwnedAircraft): boolean => findCurrent(aircraft) === undefined;

type Sold = ServerReplyData<'POST /v1/aircraft/sell'>;

/** Gives the description: its name and registration, which the company's books don't know any more. */
export const receiveSoldAircraft = async (data: Sold, answer: V1Success<Sold>, description = ''): Promise<string> => {
  takeOver(data);
  playSfx('/sounds/ui/sell_item.mp3');
  await bookCash(answer, { type: 'AIRCRAFT_SELL', amount: data.sale.price, description });
  return description;
};

const saleFailed = (): string => t('mkt_sell_err_server');

/** True when it is gone. */
export const sellAircraft = async (aircraft: OwnedAircraft): Promise<boolean> => {
  if (hasLeft(aircraft)) return true;
  const instanceId = mayLeave(findCurrent(aircraft));
  if (!instanceId) return isDoneOrTold(saleFailed());
  const description = `${aircraft.name} (${aircraft.registration || aircraft.reg})`;
  const receive = (data: Sold, answer: V1Success<Sold>) => receiveSoldAircraft(data, answer, description);
  return isDoneOrTold(await doneOrReason(window.v1API.aircraftSell(instanceId), receive, saleFailed));
};

/** True when it is gone. */
export const returnLease = async (aircraft: OwnedAircraft): Promise<boolean> => {
  if (hasLeft(aircraft)) return true;
  const instanceId = mayLeave(findCurrent(aircraft));
  if (!instanceId) return isDoneOrTold(saleFailed());
  const { reloadFromDb } = usePlayerStore.getState();
  return isDoneOrTold(await doneOrReason(window.v1API.aircraftReturnLease(instanceId), reloadFromDb, saleFailed));
};

/** True when the lease goes on. One that has been renewed since the player was asked isn't paid for again. */
export const renewLease = async (aircraft: OwnedAircraft): Promise<boolean> => {
  const { lease_due_at } = aircraft;
  const current = findCurrent(aircraft);
  const isSame = current?.lease_due_at && current.lease_due_at === lease_due_at;
  if (current?.lease_due_at && !isSame) return !isLeaseTermExpired(current, getUtcNow());
  if (!isSame || !current.server_instance_id || !canRenewLease(current, useMissionStore.getState(), getUtcNow())) return false;
  const renewal = window.v1API.aircraftRenewLease(current.server_instance_id, lease_due_at);
  return isDoneOrTold(await doneOrReason(renewal, takeOver, () => t('mkt_lease_renew_failed')));
};
