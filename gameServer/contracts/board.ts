/**
 * Keeps the contracts that all companies compete for. Each half hour it adds new ones, and raises the pay of those that nobody
 * has taken.
 */
import { COMPETITIVE_BOARD_REFRESH_MS, REQUIRED_CLASS_ORDER } from '../../rules/missions/competitiveContractBoard.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import type { ContractAircraftClass } from '../../rules/records/mission.ts';
import type { ServerStateAndServices } from '../endpointDefinition.ts';
import type { Mutable } from '../playerGameState.ts';
import { inventContract } from './newContract.ts';

export interface BoardContract {
  readonly contract_id: string;
  /**
   * When the contract can first be claimed, in milliseconds since the epoch. Clients already receive the contract before this
   * time.
   */
  readonly visibleFrom: number;
  /** The contract as all clients see it. */
  readonly shown: Mutable<CompetitiveContract>;
  /** How often the pay has been raised: once for each half hour without a taker. */
  raises: number;
  claim: ContractClaim | null;
}

export interface ContractClaim {
  readonly userId: number;
  /** The id of the claim itself, not the id of the request with which it was made. */
  readonly claimId: string;
  readonly aircraftId: string;
  readonly claimedAt: string;
  readonly deadlineAt: string;
  readonly reward: number;
  /** Signed by the server. The client sends this token back to prove which contract the company flies. */
  token: string;
  tokenExpiresAt: string;
  startedAt: string | null;
  /** The id of the flight's offer, once the flight has started. */
  offerId: string | null;
}

const SLOT_MS = COMPETITIVE_BOARD_REFRESH_MS;
/** For how many half hours a contract is open. */
const OPEN_SLOTS = 4;
const RAISE = 0.1;

const classes = Object.keys(REQUIRED_CLASS_ORDER) as ContractAircraftClass[];

export const isContractOpen = ({ shown, visibleFrom }: BoardContract, now: number): boolean =>
  shown.status === 'AVAILABLE' && visibleFrom <= now && now < Date.parse(shown.expires_at);

export const findContract = ({ world, now }: ServerStateAndServices, contractId: string): BoardContract | undefined =>
  world.contracts.find(({ contract_id, visibleFrom }) => contract_id === contractId && visibleFrom <= now);

export const removeContract = ({ world }: ServerStateAndServices, contractId: string): void => {
  world.contracts = world.contracts.filter(({ contract_id }) => contract_id !== contractId);
};

/** Opens the contract to all again, or removes it and returns null when its time is over. */
export const reopenContract = (context: ServerStateAndServices, contract: BoardContract): CompetitiveContract | null => {
  const { shown } = contract;
  contract.claim = null;
  Object.assign(shown, {
    status: 'AVAILABLE',
    claim_visible_until: null,
    claimant_company_name: null,
    claimant_nickname: null,
  } satisfies Partial<CompetitiveContract>);
  if (isContractOpen(contract, context.now)) return shown;
  removeContract(context, contract.contract_id);
  return null;
};

/**
 * Adds one contract for each class of aircraft every half hour. Clients receive the contracts up to half an hour before anybody
 * can claim them.
 */
const makeBatches = (context: ServerStateAndServices): void => {
  const { world, now } = context;
  const next = Math.floor(now / SLOT_MS) + 1;
  const first = next - OPEN_SLOTS;
  // If the server's clock was set back, starts the board afresh. Otherwise no new contracts would come until the clock has caught
  // up.
  if ((world.contractSlot ?? 0) > next) {
    world.contracts = world.contracts.filter(({ claim, visibleFrom }) => claim !== null || visibleFrom <= now);
    world.contractSlot = null;
  }
  for (let slot = Math.max(first, (world.contractSlot ?? 0) + 1); slot <= next; slot += 1) {
    const visibleFrom = slot * SLOT_MS;
    const batch = classes.flatMap((requiredClass) => inventContract(context, requiredClass, visibleFrom));
    for (const shown of batch) {
      world.contracts.push({ contract_id: shown.contract_id, visibleFrom, shown, raises: 0, claim: null });
    }
    if (slot === next) {
      context.announce('competitive_batch_created', { visible_from: new Date(visibleFrom).toISOString(), contracts: batch });
    }
  }
  world.contractSlot = next;
};

const raisePay = (context: ServerStateAndServices): void => {
  const raised = context.world.contracts.filter((contract) => {
    const due = Math.floor((context.now - contract.visibleFrom) / SLOT_MS);
    if (!isContractOpen(contract, context.now) || due <= contract.raises) return false;
    boostReward(contract, RAISE * (due - contract.raises));
    contract.raises = due;
    return true;
  });
  announceBoostedContractRewards(context, raised);
};

/** Raises the contract's pay by `share`, a fraction of its original pay. */
export const boostReward = ({ shown }: BoardContract, share: number): void => {
  shown.competition_multiplier = Number((shown.competition_multiplier + share).toFixed(2));
  shown.current_base_reward = Math.round(shown.base_reward * shown.competition_multiplier);
};

export const announceBoostedContractRewards = (context: ServerStateAndServices, contracts: readonly BoardContract[]): void => {
  if (contracts.length === 0) return;
  const boosts = contracts.map(({ contract_id, shown }) => ({ contract_id, current_base_reward: shown.current_base_reward }));
  context.announce('competitive_contract_reward_boosted', { boosts });
};

/** Takes the contract from companies that haven't departed in time, and removes contracts that nobody has claimed in time. */
const reconcileDeadlines = (context: ServerStateAndServices): void => {
  const { world, now } = context;
  const late = world.contracts.filter(({ claim }) => claim && !claim.startedAt && Date.parse(claim.deadlineAt) <= now);
  const changes = late.map((contract) => ({
    contract_id: contract.contract_id,
    status: reopenContract(context, contract) ? 'AVAILABLE' : 'EXPIRED',
  }));
  const expired = world.contracts.filter(({ shown }) => shown.status === 'AVAILABLE' && Date.parse(shown.expires_at) <= now);
  for (const { contract_id } of expired) {
    removeContract(context, contract_id);
    changes.push({ contract_id, status: 'EXPIRED' });
  }
  if (changes.length > 0) context.announce('competitive_contract_deadline_reconciled', { changes });
};

export const updateBoard = (context: ServerStateAndServices): void => {
  reconcileDeadlines(context);
  makeBatches(context);
  raisePay(context);
};

/** Updates the board as time passes, but not before somebody has opened it for the first time. */
export const updateBoardIfEverOpened = (context: ServerStateAndServices): void => {
  if (context.world.contractSlot !== null) updateBoard(context);
};
