/** Reads the server's events about contracts, and works out how each of them changes the board. */
import type { GlobalEvent, GlobalEventType } from '../../bridge/serverEventsAndPlayerPositions.ts';
import { competitiveContractShape } from '../../rules/records/competitiveContractShapes.ts';
import {
  dateTime,
  fittingEntries,
  fittingOrNull,
  number,
  type Shape,
  type ShapeValue,
  shapeWithFields,
  text,
  withDefault,
} from '../../rules/valueShapes.ts';
import {
  applyReleasedContract,
  applyRewardBoosts,
  type Contracts,
  sortContractBatches,
  type UpcomingContractBatch,
} from './contractsOnBoard.ts';

/**
 * A contract that waits in a batch isn't in `contracts`. A change that can concern both, such as a
 * removal or a higher reward, therefore has to go through both lists.
 */
export interface ContractBoard {
  readonly contracts: Contracts;
  /** The announced contracts that aren't on the board yet, in batches that appear together. The next batch comes first. */
  readonly pendingBatches: readonly UpcomingContractBatch[];
}

/**
 * A missing or invalid value becomes null, so it doesn't make the whole payload invalid. A claim
 * that carries just a `contract_id` is still applied.
 */
const textOrNull = withDefault(text, null);
const ofContract = shapeWithFields({ contract_id: text });

/** The expected payload of each event. If a list in a payload has invalid entries, only these are dropped. */
const payloads = {
  competitive_contract_claimed: shapeWithFields({
    contract_id: text,
    claim_visible_until: textOrNull,
    claimant_company_name: textOrNull,
    claimant_nickname: textOrNull,
  }),
  competitive_contract_released: shapeWithFields({ contract_id: text, contract: withDefault(competitiveContractShape, null) }),
  competitive_contract_reward_boosted: shapeWithFields({
    boosts: fittingEntries(shapeWithFields({ contract_id: text, current_base_reward: number })),
  }),
  competitive_contract_started: ofContract,
  competitive_contract_settled: ofContract,
  competitive_contract_deadline_reconciled: shapeWithFields({
    changes: fittingEntries(shapeWithFields({ contract_id: text, status: text })),
  }),
  competitive_batch_created: shapeWithFields({ visible_from: dateTime, contracts: fittingEntries(competitiveContractShape) }),
} satisfies Partial<Readonly<Record<GlobalEventType, Shape<object>>>>;
type Payloads = { readonly [Type in keyof typeof payloads]: ShapeValue<(typeof payloads)[Type]> };

/**
 * A list that is left out of the result is unchanged. Since the keys come from `payloads`, the
 * compiler demands a function here for every shape added there.
 */
type Changes = { readonly [Type in keyof Payloads]: (board: ContractBoard, payload: Payloads[Type]) => Partial<ContractBoard> };

/**
 * Keeps the batches in their order, with their times, so they needn't be sorted again. A batch
 * stays even if `change` leaves it without contracts.
 */
const changeBatches = (
  batches: readonly UpcomingContractBatch[],
  change: (contracts: Contracts) => Contracts,
): readonly UpcomingContractBatch[] =>
  batches.map(({ visibleFrom, contracts }) => ({ visibleFrom, contracts: change(contracts) }));

/** Removes a contract that nobody can claim any more. */
const remove = ({ contracts, pendingBatches }: ContractBoard, { contract_id }: { readonly contract_id: string }) => {
  // An id that is in neither list changes nothing, so the same event can arrive twice.
  const without = (list: Contracts) => list.filter((one) => one.contract_id !== contract_id);
  return { contracts: without(contracts), pendingBatches: changeBatches(pendingBatches, without) };
};

/**
 * Has to be spread over a contract that becomes available again, or it would still name its former
 * claimant.
 */
const unclaimed = { claimant_company_name: null, claimant_nickname: null, claim_visible_until: null, remaining_sec: null };

const changes: Changes = {
  // A contract that isn't on the board is not added, since the payload lacks the data to show it.
  // `remaining_sec` is cleared because the event brings no new value for it.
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
  // `contract` is null if the server no longer offers it or sent incomplete data; the contract
  // then leaves the board. One that this page didn't know is put first.
  competitive_contract_released: ({ contracts }, { contract_id, contract }) => ({
    contracts: applyReleasedContract(contracts, contract_id, contract),
  }),
  // Batches are included, so a contract announced for 12:10 whose reward rises at 12:00 appears
  // with the new reward. If an id occurs twice in `boosts`, the last reward counts.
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
        // Undefined for a contract that the event doesn't mention, which then stays as it is. So
        // does one with another status: if `a` is `EXPIRED` and `b` is `STARTED`, `a` goes and `b`
        // is untouched.
        const status = statuses.get(one.contract_id);
        if (status === 'EXPIRED') return [];
        return status === 'AVAILABLE' ? { ...one, status, ...unclaimed } : one;
      }),
    };
  },
  // The batch isn't put on the board here, even if its time has already come.
  competitive_batch_created: ({ pendingBatches }, { visible_from: visibleFrom, contracts }) => {
    // A batch with the same time is replaced, not merged: if 12:10 is announced twice, the second
    // list of contracts counts.
    const others = pendingBatches.filter((batch) => batch.visibleFrom !== visibleFrom);
    return { pendingBatches: sortContractBatches([...others, { visibleFrom, contracts }]) };
  },
};

/**
 * An event type without a function in `changes` is ignored without a warning.
 */
const isContractEvent = (type: GlobalEventType): type is keyof Payloads => type in changes;

/** Returns the parts of the board that the event changes. Returns `{}` if the event is invalid or isn't about contracts. */
export const findBoardChanges = (board: ContractBoard, { type, payload }: Pick<GlobalEvent, 'type' | 'payload'>) => {
  if (!isContractEvent(type)) return {};
  // Bad entries in a list are dropped, but a missing `contract_id` or a `visible_from` such as
  // `soon` makes the whole event invalid.
  const validPayload = fittingOrNull<object>(payloads[type], payload);
  if (!validPayload) {
    console.warn('[contracts] unreadable news', type);
    return {};
  }
  // This cast is safe, since `validPayload` was checked with the shape that belongs to its type.
  const change: (board: ContractBoard, payload: never) => Partial<ContractBoard> = changes[type];
  return change(board, validPayload as never);
};
