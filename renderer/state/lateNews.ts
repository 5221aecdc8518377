/** What the player reads wherever he is: that an answer is missing, and what became of his wish once it came late. */
import { create } from 'zustand';
import { text } from '../../rules/shapes.ts';
import { keepSessionNews, readSessionNews } from './sessionNews.ts';

interface LateNews {
  /** He hasn't confirmed yet that he has to wait for one. */
  readonly isAnswerMissing: boolean;
  /** The oldest first. */
  readonly news: readonly string[];
}

const nothing: LateNews = { isAnswerMissing: false, news: [] };
const storageKey = 'wl_late_news';

export const useLateNews = create<LateNews>(() => ({ ...nothing, news: readSessionNews(storageKey, text) }));
useLateNews.subscribe(({ news }) => keepSessionNews(storageKey, news));

export const forgetLateNews = (): void => useLateNews.setState(nothing);

export const tellOfMissingAnswer = (): void => useLateNews.setState({ isAnswerMissing: true });
/** Now he needn't read any more that it is missing. Without a text he sees by himself what became of it. */
export const tellLateNews = (text: string | null): void =>
  useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: text === null ? news : [...news, text] }));

export const confirmLateNews = (): void => useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: news.slice(1) }));
