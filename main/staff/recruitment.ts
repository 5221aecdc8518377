/** Recruits staff: the server chooses new people at random, which costs miles, and each of them is then hired by a contract. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';

interface RecruitmentServices extends Pick<EconomyMirror, 'applyEconomyMirror'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
}

export const createRecruitmentHandlers = ({ v1Caller, applyEconomyMirror }: RecruitmentServices) => {
  const { get, mutate } = v1Caller;
  return {
    'v1:gacha-roll': (role, count, next) => mutate('gachaRoll', { role, count }, `gacha:${role}:${count}`, { next }),
    'v1:employee-pending-contracts': () => get('employeePendingContracts'),
    'v1:employee-hire-contract': async (instance_id, next) => {
      const result = await mutate('hireContract', { instance_id }, `hire-contract:${instance_id}`, { next });
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
  } satisfies Partial<PageCallHandlers>;
};
