/** Reads the company's money and the reward events from the server again. The rest of the save stays as it is. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { readRewardEventDisplay } from '../company/eventsWithExtraRewards.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface MoneyUpdateServices
  extends Pick<AuthorityState, 'pushAuthority'>,
    Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<SharedServices, 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
}

export const createMoneyUpdateFromServer =
  ({ v1Caller, applyEconomyMirror, pushAuthority, clock }: MoneyUpdateServices): PageCallHandlers['v1:sync'] =>
  async () => {
    const result = await v1Caller.get('stateSync');
    if (!result.ok) return result;
    const { economy, reward_events, server_time } = result.data;
    if (economy) applyEconomyMirror(economy);
    const display = readRewardEventDisplay(reward_events, server_time, clock.now());
    pushAuthority({ type: 'REWARD_EVENTS_RECEIVED', display });
    return result;
  };
