import { expect, test } from 'vitest';
import { album } from './album.ts';
import { catalogue } from './catalogue.ts';

test('whatever is drawn is asked for by the page, and drawn once', () => {
  const drawn = album.flatMap(({ paths }) => paths);
  const wanted = new Set(catalogue.map(({ path }) => path));
  expect(drawn.filter((name) => !wanted.has(name))).toEqual([]);
  expect(drawn.filter((name, index) => drawn.indexOf(name) !== index)).toEqual([]);
});
