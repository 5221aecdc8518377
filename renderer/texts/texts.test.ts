import { afterEach, describe, expect, test, vi } from 'vitest';
import { getLang } from './language.ts';
import { lookUp, type Text } from './lookUp.ts';
import { getEmpIntro, getEmpName, getItemDescription, getItemName, getSkillName } from './recordTexts.ts';
import { fill, type TextKey, t, texts } from './texts.ts';

const store = (settings: string | null) => vi.stubGlobal('localStorage', { getItem: () => settings });
const speak = (language: string) => store(JSON.stringify({ language }));
afterEach(() => vi.unstubAllGlobals());

const entries: [string, Text][] = Object.entries(texts);
const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort();

describe('the tables', () => {
  test('the three texts of a key have the same placeholders', () => {
    const uneven = entries.filter(([, { ko, en, ja }]) => new Set([ko, en, ja].map((text) => `${placeholders(text)}`)).size > 1);
    expect(uneven).toEqual([]);
  });

  test.each(['ko', 'en', 'ja'] as const)('a stored cargo label in %s leads back to one key', (language) => {
    const labels = entries.filter(([key]) => key.startsWith('cargo_item_')).map(([, text]) => text[language]);
    expect(labels.filter((label, at) => labels.indexOf(label) !== at)).toEqual([]);
    expect(labels).not.toHaveLength(0);
  });

  test('in Japanese, mails name the mechanic in the words that the maintenance team drops', () => {
    const signed = entries.filter(([, { ja }]) => ja.includes('{mech}'));
    expect(signed.filter(([, { ja }]) => !ja.includes('整備士の{mech}です。'))).toEqual([]);
  });
});

describe('the language', () => {
  test.each([null, 'not JSON', '5', 'null', '{}', '{"language":""}', '{"language":"EN"}', '{"language":"fr"}'])(
    'settings %s mean Korean',
    (settings) => {
      speak('en');
      expect(getLang()).toBe('en');
      store(settings);
      expect(getLang()).toBe('ko');
    },
  );

  test('without a readable storage everything is Korean', () => {
    vi.stubGlobal('localStorage', undefined);
    expect(t('lb_rank_suffix')).toBe('위');
  });

  test('a change shows in the very next text', () => {
    speak('ko');
    expect(t('hgr_tab_onair')).toBe('비행 중');
    speak('ja');
    expect(t('hgr_tab_onair')).toBe('飛行中');
  });
});

describe('looking up and filling', () => {
  test('an empty text is a text', () => {
    speak('en');
    expect(t('lb_rank_suffix')).toBe('');
  });

  test.each(['nowhere', 'constructor', '__proto__'])('the unknown key "%s" shows as itself', (key) => {
    expect(t(key as TextKey)).toBe(key);
    expect(lookUp({}, key)).toBe(key);
  });

  test.each([
    ['{a} → {b}', { a: 'RKSI', b: 'RJTT' }, 'RKSI → RJTT'],
    ['{a}, {a}!', { a: 'Jet' }, 'Jet, Jet!'],
    ['Reward ${amt}', { amt: '1,200' }, 'Reward $1,200'],
    ['{name} left {icao}', { name: '$& {icao}', icao: 'RKSI' }, '$& {icao} left RKSI'],
    ['{toString} {other}', { n: 1 }, '{toString} {other}'],
  ])('%s is filled with %j', (text, values, filled) => {
    expect(fill(text, values)).toBe(filled);
  });
});

describe('names that records carry', () => {
  test.each([
    ['ja', getSkillName, { name: '스킬', name_ingame: 'Skill', name_jp: '' }, ''],
    ['ja', getSkillName, { name: '스킬', name_ingame: 'Skill' }, 'Skill'],
    ['ko', getSkillName, { name_ingame: 'Skill' }, ''],
    ['en', getEmpName, { name_kr: '박미나' }, undefined],
    ['ja', getEmpName, { name: 'Mina Park', name_kr: '박미나', name_jp: '' }, '박미나'],
    ['ko', getEmpName, { name: 'Mina Park' }, 'Mina Park'],
    ['ko', getItemName, { name_en: 'Kimchi' }, undefined],
    ['ja', getItemName, { name_en: 'Kimchi', name_kr: '김치' }, 'Kimchi'],
    ['en', getItemDescription, { description: '미션 보상, 미션 경험치', description_en: '' }, '의뢰 보상, 의뢰 경험치'],
    ['en', getEmpIntro, { intro: 'AI AIR AI-X, AI기장의 미션' }, 'AIR -X, 기장의 의뢰'],
  ] as const)('in %s, %o of %j', (language, pick, record, name) => {
    speak(language);
    expect((pick as (record: object) => unknown)(record)).toBe(name);
  });
});
