/** Keeps the receipts of settled weeks in the save until the player has confirmed them, so that a restart loses none. */
import {
  dateTime,
  fits,
  listOf,
  nonEmptyText,
  nullOr,
  number,
  parseAndCheckJson,
  shapeWithFields,
  text,
  trueOrFalse,
} from '../../../rules/valueShapes.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { onEventWithinPage, sendEventWithinPage } from '../../state/eventsWithinPage.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';

export interface SettlementCosts {
  readonly landingFee: number;
  readonly lightingFee: number;
  readonly parkingFee: number;
  readonly rentFee: number;
  readonly salary: number;
  readonly interest: number;
  readonly total: number;
}

interface SettledWeek extends SettlementCosts {
  /** The cash that was left after the settlement. */
  readonly balance: number;
  readonly id: string;
  /** Such as "2026-W09". The string of a later week is greater, so weeks can be compared. */
  readonly week: string;
  /** ISO time. */
  readonly settledAt: string;
}

export interface WeeklySettlementReceipt extends SettledWeek {
  /** Whether the receipt's sound is still to be played. */
  readonly soundPending: boolean;
}

interface WeeklySettlementNoticeState {
  /** The last week whose receipt the player has confirmed. */
  readonly acknowledgedWeek: string | null;
  /** Oldest first. */
  readonly pending: readonly WeeklySettlementReceipt[];
}

const WEEKLY_SETTLEMENT_NOTICE_KEY = 'wl_weekly_settlement_notices';
const WEEKLY_SETTLEMENT_SOUND = '/sounds/ui/sell_item.mp3';

const storedReceipt = shapeWithFields<WeeklySettlementReceipt>({
  id: nonEmptyText,
  week: nonEmptyText,
  soundPending: trueOrFalse,
  settledAt: dateTime,
  balance: number,
  total: number,
  landingFee: number,
  lightingFee: number,
  parkingFee: number,
  rentFee: number,
  salary: number,
  interest: number,
});
const storedState = shapeWithFields<WeeklySettlementNoticeState>({
  acknowledgedWeek: nullOr(text),
  pending: listOf(storedReceipt),
});

/** Throws an error when the stored receipts can't be read, and leaves them in the save. */
export const readWeeklySettlementNotices = (): WeeklySettlementNoticeState => {
  const stored = gameProgressStorage.getItem(WEEKLY_SETTLEMENT_NOTICE_KEY);
  if (!stored) return { acknowledgedWeek: null, pending: [] };
  const state = parseAndCheckJson(stored, storedState);
  if (!state) throw new Error('INVALID_WEEKLY_SETTLEMENT_NOTICE');
  return state;
};

const write = (state: WeeklySettlementNoticeState): void =>
  gameProgressStorage.setItem(WEEKLY_SETTLEMENT_NOTICE_KEY, JSON.stringify(state));

/**
 * Whether the current save is still the one that `epoch` identifies. Without this check, a receipt could get into another save.
 */
const isCurrent = (epoch: string | null): epoch is string => epoch !== null && epoch === gameProgressStorage.getEpoch();

/**
 * Stores the receipt of a settled week. Returns false when this receipt exists already or was confirmed, or when another save has
 * been loaded.
 */
export const addWeeklySettlementNotice = (settled: SettledWeek, epoch: string | null): boolean => {
  if (!isCurrent(epoch)) return false;
  const receipt = { ...settled, soundPending: settled.total > 0 };
  // An invalid receipt in the save would make all other receipts unreadable for good.
  if (!fits(storedReceipt, receipt)) throw new Error('INVALID_WEEKLY_SETTLEMENT_NOTICE');
  const state = readWeeklySettlementNotices();
  const { id, week } = receipt;
  const isOld = state.acknowledgedWeek !== null && week <= state.acknowledgedWeek;
  if (isOld || state.pending.some((one) => one.id === id || one.week === week)) return false;
  write({ ...state, pending: [...state.pending, receipt] });
  sendEventWithinPage('wl:weekly-settlement-notice', { id, epoch, created: true });
  return true;
};

/** Confirms the receipt that the player sees. Does nothing if `id` belongs to another receipt. */
export const acknowledgeWeeklySettlementNotice = (id: string, epoch: string | null): void => {
  if (!isCurrent(epoch)) return;
  const { acknowledgedWeek, pending } = readWeeklySettlementNotices();
  const [shown, ...others] = pending;
  if (shown?.id !== id) return;
  const isLater = acknowledgedWeek === null || shown.week > acknowledgedWeek;
  write({ acknowledgedWeek: isLater ? shown.week : acknowledgedWeek, pending: others });
  sendEventWithinPage('wl:weekly-settlement-notice', { epoch, created: false });
};

/** Returns true when the receipt's sound is still to be played, and notes in the save that it has been played. */
export const consumeWeeklySettlementSound = (id: string, epoch: string | null): boolean => {
  if (!isCurrent(epoch)) return false;
  const state = readWeeklySettlementNotices();
  if (!state.pending.some((receipt) => receipt.id === id && receipt.soundPending)) return false;
  write({ ...state, pending: state.pending.map((one) => (one.id === id ? { ...one, soundPending: false } : one)) });
  return true;
};

/** Returns the function that stops the sound. */
const playWeeklySettlementSound = (): (() => void) => {
  const audio = playSfx(WEEKLY_SETTLEMENT_SOUND);
  return () => audio.pause();
};

/** Calls `listener` when the receipts change, and plays the sound of each receipt once. */
export const subscribe = (listener: () => void): (() => void) => {
  const epoch = gameProgressStorage.getEpoch();
  let isOver = false;
  let silence: (() => void) | undefined;

  const ring = (id?: string): void => {
    if (isOver || !isCurrent(epoch)) return;
    try {
      const { pending } = readWeeklySettlementNotices();
      const receipt = id === undefined ? pending[0] : pending.find((one) => one.id === id);
      if (!receipt || !consumeWeeklySettlementSound(receipt.id, epoch)) return;
      silence?.();
      silence = playWeeklySettlementSound();
    } catch (error) {
      console.warn('[Settlement] debit sound unavailable', error);
    }
  };
  const stopListening = onEventWithinPage('wl:weekly-settlement-notice', (change) => {
    if (change.epoch !== epoch || !isCurrent(epoch)) return;
    if (!change.created) silence?.();
    ring(change.id);
    listener();
  });

  queueMicrotask(() => {
    if (isOver) return;
    ring();
    listener();
  });
  return () => {
    isOver = true;
    stopListening();
    silence?.();
  };
};

/** Returns a string that changes whenever the receipts change, for `useSyncExternalStore`. */
export const snapshot = (): string => gameProgressStorage.getItem(WEEKLY_SETTLEMENT_NOTICE_KEY) ?? '';
