/** The contracts that all companies compete for: new ones each half hour, dearer ones while nobody wants them. */
import { COMPETITIVE_BOARD_REFRESH_MS, REQUIRED_CLASS_ORDER } from '../../rules/missions/competitiveBoard.ts';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import type { CompetitiveClass } from '../../rules/records/mission.ts';
import type { WorldTurn } from '../endpoint.ts';
import type { Changing } from '../game.ts';
import { inventContract } from './newContract.ts';

export interface BoardContract {
  readonly contract_id: string;
  /** Milliseconds. Clients hear of it before. */
  readonly visibleFrom: number;
  /** As everybody sees it. */
  readonly shown: Changing<CompetitiveContract>;
  /** For how many half hours without a taker the pay has been raised. */
  raises: number;
  claim: Claim | null;
}

export interface Claim {
  readonly userId: number;
  /** Of the claimant, and not his request's. */
  readonly claimId: string;
  readonly aircraftId: string;
  readonly claimedAt: string;
  readonly deadlineAt: string;
  readonly reward: number;
  /** The client proves with it what it flies. */
  token: string;
  tokenExpiresAt: string;
  startedAt: string | null;
  /** Of the flight, once it has started. */
  offerId: string | null;
}

const SLOT_MS = COMPETITIVE_BOARD_REFRESH_MS;
/** Contracts are open for so many slots. */
const OPEN_SLOTS = 4;
const RAISE = 0.1;

const classes = Object.keys(REQUIRED_CLASS_ORDER) as CompetitiveClass[];

export const isOpen = ({ shown, visibleFrom }: BoardContract, now: number): boolean =>
  shown.status === 'AVAILABLE' && visibleFrom <= now && now < Date.parse(shown.expires_at);

export const findContract = ({ world, now }: WorldTurn, contractId: string): BoardContract | undefined =>
  world.contracts.find(({ contract_id, visibleFrom }) => contract_id === contractId && visibleFrom <= now);

export const removeContract = ({ world }: WorldTurn, contractId: string): void => {
  world.contracts = world.contracts.filter(({ contract_id }) => contract_id !== contractId);
};

/** Open to all again, or gone when its time is over. */
export const releaseContract = (turn: WorldTurn, contract: BoardContract): CompetitiveContract | null => {
  const { shown } = contract;
  contract.claim = null;
  Object.assign(shown, {
    status: 'AVAILABLE',
    claim_visible_until: null,
    claimant_company_name: null,
    claimant_nickname: null,
  } satisfies Partial<CompetitiveContract>);
  if (isOpen(contract, turn.now)) return shown;
  removeContract(turn, contract.contract_id);
  return null;
};

/** One contract for each class, known half an hour before it can be claimed. */
const makeBatches = (turn: WorldTurn): void => {
  const { world, now } = turn;
  const next = Math.floor(now / SLOT_MS) + 1;
  const first = next - OPEN_SLOTS;
  // A clock that was set back would else wait for its own future.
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
    if (!isOpen(contract, turn.now) || due <= contract.raises) return false;
    boost(contract, RAISE * (due - contract.raises));
    contract.raises = due;
    return true;
  });
  announceBoosts(turn, raised);
};

/** By a share of what it paid at first. */
export const boost = ({ shown }: BoardContract, share: number): void => {
  shown.competition_multiplier = Number((shown.competition_multiplier + share).toFixed(2));
  shown.current_base_reward = Math.round(shown.base_reward * shown.competition_multiplier);
};

export const announceBoosts = (turn: WorldTurn, contracts: readonly BoardContract[]): void => {
  if (contracts.length === 0) return;
  const boosts = contracts.map(({ contract_id, shown }) => ({ contract_id, current_base_reward: shown.current_base_reward }));
  turn.announce('competitive_contract_reward_boosted', { boosts });
};

/** Who hasn't departed in time loses his claim; what nobody claimed in time is gone. */
const reconcileDeadlines = (turn: WorldTurn): void => {
  const { world, now } = turn;
  const late = world.contracts.filter(({ claim }) => claim && !claim.startedAt && Date.parse(claim.deadlineAt) <= now);
  const changes = late.map((contract) => ({
    contract_id: contract.contract_id,
    status: releaseContract(turn, contract) ? 'AVAILABLE' : 'EXPIRED',
  }));
  const expired = world.contracts.filter(({ shown }) => shown.status === 'AVAILABLE' && Date.parse(shown.expires_at) <= now);
  for (const { contract_id } of expired) {
    removeContract(turn, contract_id);
    changes.push({ contract_id, status: 'EXPIRED' });
  }
  if (changes.length > 0) turn.announce('competitive_contract_deadline_reconciled', { changes });
};

export const keepBoard = (turn: WorldTurn): void => {
  reconcileDeadlines(turn);
  makeBatches(turn);
  raisePay(turn);
};

/** As time passes: nothing before somebody has looked at the board for the first time. */
export const keepKnownBoard = (turn: WorldTurn): void => {
  if (turn.world.contractSlot !== null) keepBoard(turn);
};
