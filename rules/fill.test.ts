// biome-ignore-all lint/suspicious/noTemplateCurlyInString: `${amt}` is a dollar sign before a placeholder, as in game texts
import { expect, test } from 'vitest';
import { fill, type PlaceholderValues } from './fill.ts';

test.each([
  ['{a} → {b}', { a: 'RKSI', b: 'RJTT' }, 'RKSI → RJTT'],
  ['{a}, {a}!', { a: 'Jet' }, 'Jet, Jet!'],
  ['Reward ${amt}', { amt: '1,200' }, 'Reward $1,200'],
  ['{name} left {icao}', { name: '$& {icao}', icao: 'RKSI' }, '$& {icao} left RKSI'],
  ['{toString} {other}', { n: 1 }, '{toString} {other}'],
])('the placeholders in "%s" are filled with the values %j', (text, values, filled) => {
  expect(fill(text, values as PlaceholderValues)).toBe(filled);
});

test.each([
  ['{w}이(가) {w}을 {w}는 {w}와 {w}로.', 'C172', 'C172가 C172를 C172는 C172와 C172로.'],
  ['{w}이(가) {w}을 {w}는 {w}와 {w}로.', 'RKTN', 'RKTN이 RKTN을 RKTN은 RKTN과 RKTN으로.'],
  ['{w}가 {w}을(를) {w}은(는) {w}과 {w}(으)로', '박수연', '박수연이 박수연을 박수연은 박수연과 박수연으로'],
  [
    '{w}가 {w}을(를) {w}은(는) {w}과 {w}(으)로',
    '레나 코바치',
    '레나 코바치가 레나 코바치를 레나 코바치는 레나 코바치와 레나 코바치로',
  ],
  ['{w}가 {w}를 {w}으로', 'B737', 'B737이 B737을 B737로'],
  ['{w}가 {w}를 {w}으로', '서울', '서울이 서울을 서울로'],
  ['{w}을 {w}으로', 'Daegu International Airport', 'Daegu International Airport를 Daegu International Airport로'],
  ['{w}가', 'C172 (HL1700)', 'C172 (HL1700)이'],
  ['${w}이 {w}이', '100,000', '$100,000가 100,000이'],
  ['{w}이나 {w}의 {w}에서 {w}({w})은', 'C172', 'C172이나 C172의 C172에서 C172(C172)은'],
])('the Korean particles after a placeholder fit the word that is filled in (text: "%s", word: "%s")', (text, w, filled) => {
  expect(fill(text, { w })).toBe(filled);
});
