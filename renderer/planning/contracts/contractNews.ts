/** What the server tells of the global contracts, and what becomes of the board by it. */
import type { GlobalEvent, GlobalEventType } from '../../../bridge/globalEvents.ts';
import type { CompetitiveContract } from '../../../rules/records/competitive.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';
import {
  applyReleasedContract,
  applyRewardBoosts,
  type Contracts,
  isContract,
  type PendingBatch,
  sortBatches,
} from './contractList.ts';

export interface ContractBoard {
  readonly contracts: Contracts;
  /** The next one first. */
  readonly pendingBatches: readonly PendingBatch[];
}

interface Payloads {
  readonly competitive_contract_claimed: Pick<
    CompetitiveContract,
    'contract_id' | 'claim_visible_until' | 'claimant_company_name' | 'claimant_nickname'
  >;
  readonly competitive_contract_released: { readonly contract_id: string; readonly contract: CompetitiveContract | null };
  readonly competitive_contract_reward_boosted: {
    readonly boosts: readonly Pick<CompetitiveContract, 'contract_id' | 'current_base_reward'>[];
  };
  readonly competitive_contract_started: Pick<CompetitiveContract, 'contract_id'>;
  readonly competitive_contract_settled: Pick<CompetitiveContract, 'contract_id'>;
  readonly competitive_contract_deadline_reconciled: {
    readonly changes: readonly { readonly contract_id: string; readonly status: string }[];
  };
  readonly competitive_batch_created: { readonly visible_from: string; readonly contracts: Contracts };
}
type Changes = { readonly [Type in keyof Payloads]: (board: ContractBoard, payload: Payloads[Type]) => Partial<ContractBoard> };

const changeBatches = (batches: readonly PendingBatch[], change: (contracts: Contracts) => Contracts): readonly PendingBatch[] =>
  batches.map(({ visibleFrom, contracts }) => ({ visibleFrom, contracts: change(contracts) }));

/** Nobody else can take it any more. */
const remove = ({ contracts, pendingBatches }: ContractBoard, { contract_id }: { readonly contract_id: string }) => {
  const without = (list: Contracts) => list.filter((one) => one.contract_id !== contract_id);
  return { contracts: without(contracts), pendingBatches: changeBatches(pendingBatches, without) };
};

const unclaimed = { claimant_company_name: null, claimant_nickname: null, claim_visible_until: null, remaining_sec: null };

const changes: Changes = {
  competitive_contract_claimed: (
    { contracts },
    { contract_id, claim_visible_until, claimant_company_name, claimant_nickname },
  ) => ({
    contracts: contracts.map((one) =>
      one.contract_id === contract_id
        ? { ...one, status: 'CLAIMED', claim_visible_until, claimant_company_name, claimant_nickname, remaining_sec: null }
        : one,
    ),
  }),
  competitive_contract_released: ({ contracts }, { contract_id, contract }) => ({
    contracts: applyReleasedContract(contracts, contract_id, contract),
  }),
  competitive_contract_reward_boosted: ({ contracts, pendingBatches }, { boosts }) => {
    const rewards = new Map(boosts.map(({ contract_id, current_base_reward }) => [contract_id, current_base_reward]));
    const boost = (list: Contracts) => applyRewardBoosts(list, rewards);
    return { contracts: boost(contracts), pendingBatches: changeBatches(pendingBatches, boost) };
  },
  competitive_contract_started: remove,
  competitive_contract_settled: remove,
  competitive_contract_deadline_reconciled: ({ contracts }, payload) => {
    const statuses = new Map(payload.changes.map(({ contract_id, status }) => [contract_id, status]));
    return {
      contracts: contracts.flatMap((one) => {
        const status = statuses.get(one.contract_id);
        if (status === 'EXPIRED') return [];
        return status === 'AVAILABLE' ? { ...one, status, ...unclaimed } : one;
      }),
    };
  },
  competitive_batch_created: ({ pendingBatches }, { visible_from: visibleFrom, contracts }) => {
    if (Number.isNaN(parseServerTimeMs(visibleFrom))) return {};
    const others = pendingBatches.filter((batch) => batch.visibleFrom !== visibleFrom);
    return { pendingBatches: sortBatches([...others, { visibleFrom, contracts: contracts.filter(isContract) }]) };
  },
};

const isContractNews = (type: GlobalEventType): type is keyof Payloads => type in changes;

/** Nothing for other news, and for such that can't be read. */
export const changesByNews = (board: ContractBoard, { type, payload }: Pick<GlobalEvent, 'type' | 'payload'>) => {
  if (!isContractNews(type)) return {};
  try {
    const change: (board: ContractBoard, payload: never) => Partial<ContractBoard> = changes[type];
    return change(board, payload as never);
  } catch (error) {
    console.warn('[contracts] unreadable news', type, error);
    return {};
  }
};
