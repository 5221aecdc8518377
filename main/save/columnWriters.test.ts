import { afterAll, expect, test } from 'vitest';
import { hiredEmployeeWriters, ownedAircraftWriters, userStatusWriters } from './columnWriters.ts';
import { readColumnNames } from './schema/columns.ts';
import { createTemporarySave } from './testSave.ts';

const save = createTemporarySave();
afterAll(() => save.remove());

const { total_flight_time: _, ...aircraftWriters } = ownedAircraftWriters;

test.each([
  ['user_status', userStatusWriters],
  ['owned_aircraft', aircraftWriters],
  ['hired_employees', hiredEmployeeWriters],
])('in a new save, the table %s has exactly the columns that `columnWriters.ts` lists', (table, writers) => {
  expect(readColumnNames(save.start().getGameStateDb(), table).sort()).toEqual(Object.keys(writers).sort());
});
