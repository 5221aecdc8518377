/** Keeps messages for the player across the reload that leads from the title screen into the game, if `sessionStorage` works. */
import { listOf, parseAndCheckJson, type Shape } from '../../rules/valueShapes.ts';

export const readNoticesAfterReload = <Notice>(key: string, shape: Shape<Notice>): readonly Notice[] => {
  try {
    return parseAndCheckJson(sessionStorage.getItem(key), listOf(shape)) ?? [];
  } catch {
    return [];
  }
};

export const keepNoticesAcrossReload = (key: string, notices: readonly unknown[]): void => {
  try {
    sessionStorage.setItem(key, JSON.stringify(notices));
  } catch (error) {
    console.warn('[news] not kept:', error);
  }
};
