/** Answers the page's calls about the company's hub and office, and about the hubs of other players. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { planCompanyReconcile, readLocalStateSnapshot } from './companyState.ts';

export interface HubAndOfficeServices extends Pick<EconomyMirror, 'applyEconomyMirror'>, Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
}

const airportCode = /^[A-Z0-9-]{2,12}$/;

export const createHubAndOfficeHandlers = (services: HubAndOfficeServices) => {
  const { v1Caller, save, applyEconomyMirror } = services;
  return {
    'v1:company-state': () => v1Caller.get('companyState'),
    'v1:company-reconcile-plan': async () => {
      const state = await v1Caller.get('companyState');
      if (!state.ok) return { ok: false, code: state.code };
      const { company, inventory } = state.data;
      return { ok: true, plan: planCompanyReconcile(readLocalStateSnapshot(save.getGameStateDb), company, inventory) };
    },
    'v1:hub-designate': async (icao) => {
      const result = await v1Caller.mutate('hubDesignate', { icao }, `hub:${icao}`);
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:office-upgrade': async () => {
      const result = await v1Caller.mutate('officeUpgrade', {}, 'office-upgrade');
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:community-hub-users': async (icao, afterUserId) => {
      const isAnswerable =
        typeof icao === 'string' &&
        airportCode.test(icao) &&
        typeof afterUserId === 'number' &&
        Number.isSafeInteger(afterUserId) &&
        afterUserId >= 0;
      if (!isAnswerable) return { ok: false, status: 400, code: 'INVALID_REQUEST', retryable: false };
      return v1Caller.get('communityHubUsers', { icao, limit: '20', after_user_id: String(afterUserId) });
    },
    'v1:community-popular-hubs': () => v1Caller.get('communityPopularHubs', { limit: '10' }),
  } satisfies Partial<PageCallHandlers>;
};
