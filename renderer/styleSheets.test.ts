import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

/** The sheet of a screen stays when the player leaves it, and then holds for all others too. */
const sheets = readdirSync('renderer', { recursive: true, encoding: 'utf8' })
  .filter((path) => path.endsWith('.css'))
  .map((path) => ({ path, text: readFileSync(`renderer/${path}`, 'utf8').replace(/\/\*.*?\*\//gs, '') }));

/** By what `pattern` finds, the sheets or screens that name it. */
const findShared = (pattern: RegExp, ownerOf: (path: string) => string): string[] => {
  const owners = new Map<string, Set<string>>();
  for (const { path, text } of sheets) {
    for (const [name] of text.matchAll(pattern)) owners.set(name, (owners.get(name) ?? new Set()).add(ownerOf(path)));
  }
  return [...owners].flatMap(([name, screens]) => (screens.size > 1 ? `${name}: ${[...screens]}` : []));
};

test('no two animations have the same name', () => {
  expect(findShared(/@keyframes [\w-]+/g, (path) => path)).toEqual([]);
});

/** Rules inside of rules count as their own. */
const findRules = (text: string): string[] => text.match(/[^{}]+\{[^{}]*\}/g) ?? [];

test('what moves without an end is drawn by the compositor: the page would paint each frame anew', () => {
  const css = sheets.map(({ text }) => text).join('\n');
  const endless = findRules(css)
    .flatMap((rule) => [...rule.matchAll(/\banimation: ([^;]*)/g)])
    .flatMap(([, value = '']) => value.split(/,(?![^(]*\))/).filter((one) => one.includes('infinite')));
  expect(endless.length).toBeGreaterThan(10);
  const frames = [...css.matchAll(/@keyframes ([\w-]+) \{((?:[^{}]+\{[^{}]*\})*)/g)];
  const painted = frames.flatMap(([, name = '', steps = '']) => {
    const properties = [...steps.matchAll(/([\w-]+):/g)].map(([, property = '']) => property);
    const isEndless = endless.some((value) => value.trim().split(/\s+/).includes(name));
    const cheap = ['opacity', 'transform', 'translate', 'rotate', 'scale', 'animation-timing-function'];
    return isEndless ? properties.filter((property) => !cheap.includes(property)).map((property) => `${name}: ${property}`) : [];
  });
  expect(painted).toEqual([]);
});

test('nothing blurs what lies behind it: each change of either would blur all of it anew', () => {
  expect(sheets.flatMap(({ path, text }) => (text.includes('backdrop-filter') ? path : []))).toEqual([]);
});

test('nothing is left out while it is out of sight: a screen reader would find nothing in it', () => {
  expect(sheets.flatMap(({ path, text }) => (text.includes('content-visibility') ? path : []))).toEqual([]);
});

test('no two screens style the same class', () => {
  const classAlone = /(?<=^|[},\n])\.[\w-]+(?=,?\s*[\n{])/g;
  expect(findShared(classAlone, (path) => path.split(/[\\/]/)[0] ?? '')).toEqual([]);
});
