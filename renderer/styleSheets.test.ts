import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

/** All style sheets. After a screen has been shown, its style sheet stays loaded, and applies to all other screens, too. */
const sheets = readdirSync('renderer', { recursive: true, encoding: 'utf8' })
  .filter((path) => path.endsWith('.css'))
  .map((path) => ({ path, text: readFileSync(`renderer/${path}`, 'utf8').replace(/\/\*.*?\*\//gs, '') }));

/**
 * Returns the names that match `pattern` and occur in more than one group of style sheets. `ownerOf` returns the group that a
 * style sheet's path belongs to.
 */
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

/** Returns the rules of a style sheet. Nested rules are returned separately. */
const findRules = (text: string): string[] => text.match(/[^{}]+\{[^{}]*\}/g) ?? [];

test('endless animations change only properties that the browser can animate without painting the page again', () => {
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

test('no style sheet uses `backdrop-filter`, because the browser would have to blur the background again at each change', () => {
  expect(sheets.flatMap(({ path, text }) => (text.includes('backdrop-filter') ? path : []))).toEqual([]);
});

test('no style uses `content-visibility`, which would hide texts from screen readers', () => {
  expect(sheets.flatMap(({ path, text }) => (text.includes('content-visibility') ? path : []))).toEqual([]);
});

test('no two screens have style rules for the same CSS class', () => {
  const classAlone = /(?<=^|[},\n])\.[\w-]+(?=,?\s*[\n{])/g;
  expect(findShared(classAlone, (path) => path.split(/[\\/]/)[0] ?? '')).toEqual([]);
});
