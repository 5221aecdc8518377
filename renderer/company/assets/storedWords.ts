/** Lines of the ledger are stored in the language in which they were written. */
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
// Before a sum or a share: an item may be called "Fuel" too.
const word = new RegExp(`(?:${[...keyOf.keys()].join('|')})(?= (?:-\\$|\\d+%))`, 'g');

/** The names of its costs, that is. What the player has bought keeps the name that it had. */
export const inPresentLanguage = (description: string): string =>
  description.replace(word, (found) => {
    const key = keyOf.get(found);
    return key ? t(key) : found;
  });
