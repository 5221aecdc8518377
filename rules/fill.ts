/**
 * Fills the placeholders in texts. In Korean, the particle after a placeholder is adapted to the last sound of the inserted word.
 */
import type { AirportCodesForTextPlaceholders } from './airports/airportCodesInSaveAndSimulator.ts';

export type PlaceholderValues = Readonly<Record<string, string | number>> & AirportCodesForTextPlaceholders;

/**
 * Replaces placeholders by their values: `fill(t('hgr_onair_n'), { n: 3 })`. All are replaced in one pass, because a player could
 * be called "{n}" or "$&".
 */
export const fill = (text: string, values: PlaceholderValues): string =>
  text.replace(/(\$?)\{(\w+)\}([^\s{$]*)/g, (found, sign: string, name: string, rest: string) => {
    if (!Object.hasOwn(values, name)) return found;
    const word = `${sign}${values[name]}`;
    return word + adaptKoreanParticle(word, rest);
  });

// A Korean particle as texts contain it: in one of its two forms, or in both, as "이(가)".
const particle = /^(이\(가\)|을\(를\)|은\(는\)|\(으\)로|으로|[이가을를은는과와로])(?=[\s.,]|$)/;

/**
 * Returns `text` with the Korean particle at its beginning adapted to `word`. Only for screens that show the word and the text in
 * separate elements: `fill` adapts particles by itself.
 */
export const adaptKoreanParticle = (word: string, text: string): string =>
  text.replace(particle, (written) => {
    const ending = endingOf(word);
    if (written.endsWith('로')) return ending === 'consonant' ? '으로' : '로';
    const [closed = '', open = ''] = ['이가', '을를', '은는', '과와'].find((pair) => pair.includes(written.charAt(0))) ?? '';
    return ending === 'vowel' ? open : closed;
  });

/**
 * Returns the last sound of a word that is read aloud in Korean: "C172" ends with a vowel (이), "RKTN" with a consonant (엔),
 * "$5,000" with a vowel (달러). ㄹ is separate, because the particle 로 treats it like a vowel.
 */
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
