/** What came at the title is read in the game, which a reload enters. Without a storage it is gone with the page. */
import { listOf, readStored, type Shape } from '../../rules/shapes.ts';

export const readSessionNews = <Piece>(key: string, piece: Shape<Piece>): readonly Piece[] => {
  try {
    return readStored(sessionStorage.getItem(key), listOf(piece)) ?? [];
  } catch {
    return [];
  }
};

export const keepSessionNews = (key: string, news: readonly unknown[]): void => {
  try {
    sessionStorage.setItem(key, JSON.stringify(news));
  } catch (error) {
    console.warn('[news] not kept:', error);
  }
};
