import { expect, test } from 'vitest';
import { resolveHrSeats } from './hrEmployeeSeating.ts';

const clerk = (hired_id: number, server_instance_id: string | null = null) => ({ hired_id, server_instance_id });
const [yui, dana, sena] = [clerk(1, 'a'), clerk(2), clerk(3, 'c')];

test.each([
  ['the player has chosen no seats', [yui, dana, sena], [], [yui, dana]],
  ['the player has chosen both seats', [yui, dana], ['local:2', 'a'], [dana, yui]],
  ['an employee with a chosen seat has left the company', [yui, sena], ['gone', 'a'], [sena, yui]],
  ['the player has left the first seat empty', [yui], [null, 'a'], [null, yui]],
])('HR employees sit in the seats that the player has chosen for them, or else in free seats: %s', (_, staff, order, seats) => {
  expect(resolveHrSeats(staff, order)).toEqual(seats);
});
