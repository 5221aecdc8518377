/** Puts names, codes and sums into texts. Korean particles depend on how the word before them ends when read aloud. */
import type { AirportsInText } from './airports/airportCode.ts';

export type TextValues = Readonly<Record<string, string | number>> & AirportsInText;

/**
 * Puts the values in the place of their names: `fill(t('hgr_onair_n'), { n: 3 })`. All in one pass, since a player
 * may be called "{n}" or "$&".
 */
export const fill = (text: string, values: TextValues): string =>
  text.replace(/(\$?)\{(\w+)\}([^\s{$]*)/g, (found, sign: string, name: string, rest: string) => {
    if (!Object.hasOwn(values, name)) return found;
    const word = `${sign}${values[name]}`;
    return word + afterWord(word, rest);
  });

// As tables write them: one of a pair, or both as "이(가)".
const particle = /^(이\(가\)|을\(를\)|은\(는\)|\(으\)로|으로|[이가을를은는과와로])(?=[\s.,]|$)/;

/** What follows a name, with the Korean particle that it asks for: only for screens that write the name by itself. */
export const afterWord = (word: string, text: string): string =>
  text.replace(particle, (written) => {
    const ending = endingOf(word);
    if (written.endsWith('로')) return ending === 'consonant' ? '으로' : '로';
    const [closed = '', open = ''] = ['이가', '을를', '은는', '과와'].find((pair) => pair.includes(written.charAt(0))) ?? '';
    return ending === 'vowel' ? open : closed;
  });

/** C172 is read with 이 at its end, RKTN with 엔, "Airport" with 트, $5,000 with 달러. ㄹ is a consonant except before 로. */
const endingOf = (word: string): 'vowel' | 'ㄹ' | 'consonant' => {
  if (word.startsWith('$')) return 'vowel';
  const spoken = word.replace(/[^\p{L}\p{N}]+$/u, '');
  const last = spoken.at(-1) ?? '';
  const syllable = last.charCodeAt(0) - 0xac00;
  if (syllable >= 0 && syllable < 11_172) {
    const final = syllable % 28;
    return final === 0 ? 'vowel' : final === 8 ? 'ㄹ' : 'consonant';
  }
  if (/[178lLR]/.test(last)) return 'ㄹ';
  return /[036mnMN]/.test(last) || spoken.endsWith('ng') ? 'consonant' : 'vowel';
};
