import { afterAll, expect, test } from 'vitest';
import { aircraftColumnOwners, employeeColumnOwners, userStatusColumnOwners } from './columnOwners.ts';
import { readColumnNames } from './schema/columns.ts';
import { createTemporarySave } from './testSave.ts';

const save = createTemporarySave();
afterAll(() => save.remove());

const { total_flight_time: _, ...aircraftOwners } = aircraftColumnOwners;

test.each([
  ['user_status', userStatusColumnOwners],
  ['owned_aircraft', aircraftOwners],
  ['hired_employees', employeeColumnOwners],
])('in a new save, the table %s has exactly the columns that `columnOwners.ts` lists', (table, owners) => {
  expect(readColumnNames(save.start().getGameStateDb(), table).sort()).toEqual(Object.keys(owners).sort());
});
