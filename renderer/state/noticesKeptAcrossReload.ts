/** Keeps messages for the player across the reload that leads from the title screen into the game, if `sessionStorage` works. */
import { listOf, parseStoredJson, type Shape } from '../../rules/valueShapes.ts';

export const readNoticesAfterReload = <Piece>(key: string, piece: Shape<Piece>): readonly Piece[] => {
  try {
    return parseStoredJson(sessionStorage.getItem(key), listOf(piece)) ?? [];
  } catch {
    return [];
  }
};

export const keepNoticesAcrossReload = (key: string, news: readonly unknown[]): void => {
  try {
    sessionStorage.setItem(key, JSON.stringify(news));
  } catch (error) {
    console.warn('[news] not kept:', error);
  }
};
