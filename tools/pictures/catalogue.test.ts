import { expect, test } from 'vitest';
import { album } from './album.ts';
import { catalogue } from './catalogue.ts';

test('whatever the page asks for is drawn once, and nothing else', () => {
  const drawn = album.flatMap(({ paths }) => paths);
  expect(drawn.toSorted()).toEqual(catalogue.map(({ path }) => path).toSorted());
});
