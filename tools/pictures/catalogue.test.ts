/*
 * Checks the picture paths in the album against those in the catalogue, regardless of their order.
 */
import { expect, test } from 'vitest';
import { album } from './album.ts';
import { catalogue } from './catalogue.ts';

test('every picture that the page loads is drawn once, and no other picture is drawn', () => {
  const drawn = album.flatMap(({ paths }) => paths);
  // Sorted lists keep duplicates, which sets would hide, so a path drawn twice fails.
  expect(drawn.toSorted()).toEqual(catalogue.map(({ path }) => path).toSorted());
});
