/*
 * Holds the portrait map against the staff lists of the game data. Each test gathers the offending
 * entries and expects none, so a failure shows them.
 */
import { expect, test } from 'vitest';
import { dispatchers } from '../../data/employees/dispatchers.ts';
import { hrStaff } from '../../data/employees/hrStaff.ts';
import { mechanics } from '../../data/employees/mechanics.ts';
import { pilots } from '../../data/employees/pilots.ts';
import { portraits } from './characters.ts';

test('everybody who can be hired has a portrait that matches their gender', () => {
  const people = Object.entries({ pilots, dispatchers, mechanics, hr: hrStaff }).flatMap(([folder, staff]) =>
    staff.map(({ picture, gender }) => ({ path: `images/CHARACTERS/${folder}/${picture}`, gender })),
  );
  // A missing portrait counts as 'F' in the comparison, so without `has` a woman lacking one would
  // pass.
  expect(
    people.filter(({ path, gender }) => (portraits.get(path)?.face.male ? 'M' : 'F') !== gender || !portraits.has(path)),
  ).toEqual([]);
});

test('no two people have portraits that look alike', () => {
  // The set drops a person registered under two paths.
  const looks = [...new Set(portraits.values())].map(({ face, hair }) =>
    [face.skin, face.iris, hair.front, hair.back, hair.colour].join(),
  );
  expect(looks.filter((look, index) => looks.indexOf(look) !== index)).toEqual([]);
});
