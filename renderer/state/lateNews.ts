/**
 * Keeps messages that the player sees on any screen: first that the server hasn't answered a wish yet, later how the wish turned
 * out.
 */
import { create } from 'zustand';
import { text } from '../../rules/shapes.ts';
import { keepSessionNews, readSessionNews } from './sessionNews.ts';

interface LateNews {
  /** Whether the player still has to be told that an answer is missing. */
  readonly isAnswerMissing: boolean;
  /** The messages about late answers, oldest first. */
  readonly news: readonly string[];
}

const nothing: LateNews = { isAnswerMissing: false, news: [] };
const storageKey = 'wl_late_news';

export const useLateNews = create<LateNews>(() => ({ ...nothing, news: readSessionNews(storageKey, text) }));
useLateNews.subscribe(({ news }) => keepSessionNews(storageKey, news));

export const forgetLateNews = (): void => useLateNews.setState(nothing);

export const tellOfMissingAnswer = (): void => useLateNews.setState({ isAnswerMissing: true });
/**
 * Tells the player how a wish turned out, and hides the message that an answer is missing. With null, only hides that message.
 */
export const tellLateNews = (text: string | null): void =>
  useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: text === null ? news : [...news, text] }));

export const confirmLateNews = (): void => useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: news.slice(1) }));
