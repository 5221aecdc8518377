import { expect, test } from 'vitest';
import { employ } from '../../gameServer/testCompany.ts';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { openTestCompany } from '../sync/testAuthority.ts';
import { buildAssignmentPayloads, createRunSyncAssignments, type PlacedEmployee, planAssignmentSync } from './assignmentSync.ts';

const nowhere = { instance_id: 'e', aircraft_instance_id: null, pilot_slot: null, icao: null };
const inAircraft = { ...nowhere, aircraft_instance_id: 'a', pilot_slot: 'CAPTAIN' } as const;
const atHub = { ...nowhere, icao: 'RKSI' };

const pilot: PlacedEmployee = {
  server_instance_id: 'e',
  role: 'PILOT',
  status: 'ASSIGNED',
  assigned_aircraft_id: 1,
  pilot_slot: 'CAPTAIN',
  assigned_icao: null,
};
const mechanic: PlacedEmployee = {
  ...pilot,
  role: 'MECHANIC',
  assigned_aircraft_id: null,
  pilot_slot: null,
  assigned_icao: 'RKSI',
};

test.each<[string, PlacedEmployee, object[]]>([
  ['a captain', pilot, [inAircraft]],
  ['a pilot without a seat', { ...pilot, pilot_slot: null }, [nowhere]],
  ['the captain of an aircraft that the server does not know', { ...pilot, assigned_aircraft_id: 2 }, []],
  ['somebody whom the server does not know', { ...pilot, server_instance_id: null }, []],
  ['a mechanic at work', mechanic, [atHub]],
  ['a mechanic without work', { ...mechanic, status: 'UNASSIGNED' }, [nowhere]],
])('the place of %s', (_who, employee, placements) => {
  expect(buildAssignmentPayloads([employee], new Map([['a', 1]]))).toEqual(placements);
});

test.each([
  [inAircraft, { role: 'PILOT', assigned_aircraft_instance_id: 'a', pilot_slot: 'CAPTAIN' }, false],
  [inAircraft, { role: 'PILOT', assigned_aircraft_instance_id: 'a', pilot_slot: 'COPILOT' }, true],
  [nowhere, { role: 'PILOT' }, false],
  [atHub, { role: 'HR', assigned_icao: 'RKSI' }, false],
  [atHub, { role: 'HR', assigned_icao: null }, true],
  [atHub, { instance_id: 'another' }, true],
] as const)('%o beside %o has to be told: %s', (placement, known, isTold) => {
  const employee = { instance_id: 'e', ...known } as ServerEmployee;
  expect(planAssignmentSync([placement], [employee])).toEqual(isTold ? [placement] : []);
});

test('whom the server could not place is told to it again', async () => {
  const sandbox = await startTestSandbox();
  const company = await openTestCompany(sandbox, (turn) => void employ(turn, 'DSP001'));
  const { accountId } = company.requestContext.capture();
  company.requestJournal.begin(V1_MUTATIONS.importEmployees, 'import-employees', { accountId });
  company.gameState.exec("UPDATE hired_employees SET status = 'ASSIGNED', assigned_icao = 'RKSI'");
  const tell = createRunSyncAssignments(company);
  sandbox.switches.refuse({ path: '/v1/employees/assign' });
  expect(await tell()).toMatchObject({ sent: 1, failed: 1 });
  expect(await tell()).toMatchObject({ sent: 1, failed: 0 });
  expect(await tell()).toMatchObject({ sent: 0 });
});
