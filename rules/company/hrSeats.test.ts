import { expect, test } from 'vitest';
import { resolveHrSeats } from './hrSeats.ts';

const clerk = (hired_id: number, server_instance_id: string | null = null) => ({ hired_id, server_instance_id });
const [yui, dana, sena] = [clerk(1, 'a'), clerk(2), clerk(3, 'c')];

test.each([
  ['in the order of the staff', [yui, dana, sena], [], [yui, dana]],
  ['where the player put them', [yui, dana], ['local:2', 'a'], [dana, yui]],
  ['where somebody has left', [yui, sena], ['gone', 'a'], [sena, yui]],
  ['alone in the second seat', [yui], [null, 'a'], [null, yui]],
])('clerks sit %s', (_, staff, order, seats) => {
  expect(resolveHrSeats(staff, order)).toEqual(seats);
});
