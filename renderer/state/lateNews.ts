/** What the player reads wherever he is: that an answer is missing, and what became of his wish once it came late. */
import { create } from 'zustand';
import { listOf, readStored, text } from '../../rules/shapes.ts';

interface LateNews {
  /** He hasn't confirmed yet that he has to wait for one. */
  readonly isAnswerMissing: boolean;
  /** The oldest first. */
  readonly news: readonly string[];
}

const nothing: LateNews = { isAnswerMissing: false, news: [] };
const storageKey = 'wl_late_news';

const readNews = (): readonly string[] => {
  try {
    return readStored(sessionStorage.getItem(storageKey), listOf(text)) ?? [];
  } catch {
    // The page may have no storage.
    return [];
  }
};

// The game is entered by a reload: what came at the title is read behind it.
export const useLateNews = create<LateNews>(() => ({ ...nothing, news: readNews() }));
useLateNews.subscribe(({ news }) => {
  try {
    sessionStorage.setItem(storageKey, JSON.stringify(news));
  } catch {
    // They are gone with this page then.
  }
});

export const forgetLateNews = (): void => useLateNews.setState(nothing);

export const tellOfMissingAnswer = (): void => useLateNews.setState({ isAnswerMissing: true });
/** Now he needn't read any more that it is missing. Without a text he sees by himself what became of it. */
export const tellLateNews = (text: string | null): void =>
  useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: text === null ? news : [...news, text] }));

export const confirmLateNews = (): void => useLateNews.setState(({ news }) => ({ isAnswerMissing: false, news: news.slice(1) }));
