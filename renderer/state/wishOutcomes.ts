/**
 * Keeps messages that the player sees on any screen: first that the server hasn't answered a wish yet, later how the wish turned
 * out, why something couldn't be bought or sold, or that the disk is full.
 */
import { create } from 'zustand';
import { isDiskFullError } from '../../rules/isDiskFullError.ts';
import { text } from '../../rules/valueShapes.ts';
import { t } from '../texts/texts.ts';
import { keepNoticesAcrossReload, readNoticesAfterReload } from './noticesKeptAcrossReload.ts';

interface WishMessages {
  /** Whether the player still has to be told that an answer is missing. */
  readonly isAnswerMissing: boolean;
  /** The messages that the player still has to read, oldest first. */
  readonly news: readonly string[];
}

const nothing: WishMessages = { isAnswerMissing: false, news: [] };
const storageKey = 'wl_late_news';

export const useWishOutcomes = create<WishMessages>(() => ({ ...nothing, news: readNoticesAfterReload(storageKey, text) }));
useWishOutcomes.subscribe(({ news }) => keepNoticesAcrossReload(storageKey, news));

export const forgetWishOutcomes = (): void => useWishOutcomes.setState(nothing);

export const tellOfMissingAnswer = (): void => useWishOutcomes.setState({ isAnswerMissing: true });
/**
 * Tells the player how a wish turned out, and hides the message that an answer is missing. With null, only hides that message.
 */
export const tellPlayerWishOutcome = (text: string | null): void =>
  useWishOutcomes.setState(({ news }) => ({ isAnswerMissing: false, news: text === null ? news : [...news, text] }));

/** Adds a message about anything but a wish's outcome, unless the same message is still waiting to be read. */
export const tellPlayerOnce = (message: string): void =>
  useWishOutcomes.setState(({ news }) => (news.includes(message) ? {} : { news: [...news, message] }));

const DISK_REMINDER_MS = 600_000;
let diskFullToldAt = -DISK_REMINDER_MS;

/**
 * Tells the player if a request failed because the disk is full. Requests in the background then fail again and again, so the
 * player is told once in ten minutes.
 */
export const tellPlayerIfDiskFull = (error: unknown): void => {
  if (!isDiskFullError(error) || performance.now() - diskFullToldAt < DISK_REMINDER_MS) return;
  diskFullToldAt = performance.now();
  tellPlayerOnce(t('ans_disk_full'));
};

/** Removes the message that the player has read. That an answer is missing is shown only after all news. */
export const dismissWishOutcomeMessage = (): void =>
  useWishOutcomes.setState(({ news }) => (news.length > 0 ? { news: news.slice(1) } : { isAnswerMissing: false }));
