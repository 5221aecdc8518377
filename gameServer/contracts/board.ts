/**
 * Keeps the contracts that all companies compete for. Each half hour it adds new ones, and raises the pay of those that nobody
 * has taken.
 */
import { COMPETITIVE_BOARD_REFRESH_MS, REQUIRED_CLASS_ORDER } from '../../rules/missions/competitiveBoard.ts';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import type { CompetitiveClass } from '../../rules/records/mission.ts';
import type { WorldTurn } from '../endpoint.ts';
import type { Mutable } from '../game.ts';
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
  claim: Claim | null;
}

export interface Claim {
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

const classes = Object.keys(REQUIRED_CLASS_ORDER) as CompetitiveClass[];

export const isContractOpen = ({ shown, visibleFrom }: BoardContract, now: number): boolean =>
  shown.status === 'AVAILABLE' && visibleFrom <= now && now < Date.parse(shown.expires_at);

export const findContract = ({ world, now }: WorldTurn, contractId: string): BoardContract | undefined =>
  world.contracts.find(({ contract_id, visibleFrom }) => contract_id === contractId && visibleFrom <= now);

export const removeContract = ({ world }: WorldTurn, contractId: string): void => {
  world.contracts = world.contracts.filter(({ contract_id }) => contract_id !== contractId);
};

/** Opens the contract to all again, or removes it and returns null when its time is over. */
export const reopenContract = (turn: WorldTurn, contract: BoardContract): CompetitiveContract | null => {
  const { shown } = contract;
  contract.claim = null;
  Object.assign(shown, {
    status: 'AVAILABLE',
    claim_visible_until: null,
    claimant_company_name: null,
    claimant_nickname: null,
  } satisfies Partial<CompetitiveContract>);
  if (isContractOpen(contract, turn.now)) return shown;
  removeContract(turn, contract.contract_id);
  return null;
};

/**
 * Adds one contract for each class of aircraft every half hour. Clients receive the contracts up to half an hour before anybody
 * can claim them.
 */
const makeBatches = (turn: WorldTurn): void => {
  const { world, now } = turn;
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
    const batch = classes.flatMap((requiredClass) => inventContract(turn, requiredClass, visibleFrom));
    for (const shown of batch) {
      world.contracts.push({ contract_id: shown.contract_id, visibleFrom, shown, raises: 0, claim: null });
    }
    if (slot === next) {
      turn.announce('competitive_batch_created', { visible_from: new Date(visibleFrom).toISOString(), contracts: batch });
    }
  }
  world.contractSlot = next;
};

const raisePay = (turn: WorldTurn): void => {
  const raised = turn.world.contracts.filter((contract) => {
    const due = Math.floor((turn.now - contract.visibleFrom) / SLOT_MS);
    if (!isContractOpen(contract, turn.now) || due <= contract.raises) return false;
    boostReward(contract, RAISE * (due - contract.raises));
    contract.raises = due;
    return true;
  });
  announceBoosts(turn, raised);
};

/** Raises the contract's pay by `share`, a fraction of its original pay. */
export const boostReward = ({ shown }: BoardContract, share: number): void => {
  shown.competition_multiplier = Number((shown.competition_multiplier + share).toFixed(2));
  shown.current_base_reward = Math.round(shown.base_reward * shown.competition_multiplier);
};

export const announceBoosts = (turn: WorldTurn, contracts: readonly BoardContract[]): void => {
  if (contracts.length === 0) return;
  const boosts = contracts.map(({ contract_id, shown }) => ({ contract_id, current_base_reward: shown.current_base_reward }));
  turn.announce('competitive_contract_reward_boosted', { boosts });
};

/** Takes the contract from companies that haven't departed in time, and removes contracts that nobody has claimed in time. */
const reconcileDeadlines = (turn: WorldTurn): void => {
  const { world, now } = turn;
  const late = world.contracts.filter(({ claim }) => claim && !claim.startedAt && Date.parse(claim.deadlineAt) <= now);
  const changes = late.map((contract) => ({
    contract_id: contract.contract_id,
    status: reopenContract(turn, contract) ? 'AVAILABLE' : 'EXPIRED',
  }));
  const expired = world.contracts.filter(({ shown }) => shown.status === 'AVAILABLE' && Date.parse(shown.expires_at) <= now);
  for (const { contract_id } of expired) {
    removeContract(turn, contract_id);
    changes.push({ contract_id, status: 'EXPIRED' });
  }
  if (changes.length > 0) turn.announce('competitive_contract_deadline_reconciled', { changes });
};

export const updateBoard = (turn: WorldTurn): void => {
  reconcileDeadlines(turn);
  makeBatches(turn);
  raisePay(turn);
};

/** Updates the board as time passes, but not before somebody has opened it for the first time. */
export const updateBoardOnceOpened = (turn: WorldTurn): void => {
  if (turn.world.contractSlot !== null) updateBoard(turn);
};
