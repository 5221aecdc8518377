/** Translates descriptions of transactions, which the save keeps in the language in which they were written. */
import { type TextKey, t, texts } from '../../texts/texts.ts';

const storedWords = [
  'tx_fuel',
  'tx_remaining_life',
  'cp_tx_interest',
  'cp_tx_salary',
  'cp_tx_landing',
  'cp_tx_lighting',
  'cp_tx_parking',
  'cp_tx_rent',
] as const satisfies readonly TextKey[];

const keyOf = new Map(storedWords.flatMap((key) => Object.values(texts[key]).map((word) => [word, key] as const)));
// Matches a word only before an amount or a percentage, because the name of a bought item might contain the same word.
const word = new RegExp(`(?:${[...keyOf.keys()].join('|')})(?= (?:-\\$|\\d+%))`, 'g');

/** Translates the names of costs within a transaction's description. The names of bought items stay as they are. */
export const translateDescription = (description: string): string =>
  description.replace(word, (found) => {
    const key = keyOf.get(found);
    return key ? t(key) : found;
  });
