import { expect, test } from 'vitest';
import { allDrawings } from './allDrawings.ts';
import { picturesNeededByPage } from './picturesNeededByPage.ts';

test('every picture that the page loads is drawn once, and no other picture is drawn', () => {
  const drawn = allDrawings.flatMap(({ paths }) => paths);
  expect(drawn.toSorted()).toEqual(picturesNeededByPage.map(({ path }) => path).toSorted());
});
