import { expect, test } from 'vitest';
import { allDrawings } from './allDrawings.ts';
import { wantedPictures } from './wantedPictures.ts';

test('every picture that the page loads is drawn once, and no other picture is drawn', () => {
  const drawn = allDrawings.flatMap(({ paths }) => paths);
  expect(drawn.toSorted()).toEqual(wantedPictures.map(({ path }) => path).toSorted());
});
