/** What became of wishes whose answers came late. The player was promised to be told. */
import { create } from 'zustand';

/** The oldest first. */
export const useLateNews = create<{ readonly news: readonly string[] }>(() => ({ news: [] }));

export const tellLateNews = (text: string): void => useLateNews.setState(({ news }) => ({ news: [...news, text] }));
export const confirmLateNews = (): void => useLateNews.setState(({ news }) => ({ news: news.slice(1) }));
export const forgetLateNews = (): void => useLateNews.setState({ news: [] });
