import { expect, test } from 'vitest';
import { employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { buildAssignmentPayloads, createAssignmentSync, type PlacedEmployee, planAssignmentSync } from './assignmentSync.ts';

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
  ['a captain is reported to the server with aircraft and seat', pilot, [inAircraft]],
  ['a pilot without a seat is reported to the server as free', { ...pilot, pilot_slot: null }, [nowhere]],
  ["a captain isn't reported to the server if the aircraft doesn't exist there", { ...pilot, assigned_aircraft_id: 2 }, []],
  ["an employee who doesn't exist on the server isn't reported to it", { ...pilot, server_instance_id: null }, []],
  ['a mechanic at work is reported to the server with the airport', mechanic, [atHub]],
  ['a mechanic without work is reported to the server as free', { ...mechanic, status: 'UNASSIGNED' }, [nowhere]],
])('the server is told which aircraft or airport each employee is assigned to (case: %s)', (_who, employee, placements) => {
  expect(buildAssignmentPayloads([employee], new Map([['a', 1]]))).toEqual(placements);
});

test.each([
  [inAircraft, { role: 'PILOT', assigned_aircraft_instance_id: 'a', pilot_slot: 'CAPTAIN' }, false],
  [inAircraft, { role: 'PILOT', assigned_aircraft_instance_id: 'a', pilot_slot: 'COPILOT' }, true],
  [nowhere, { role: 'PILOT' }, false],
  [atHub, { role: 'HR', assigned_icao: 'RKSI' }, false],
  [atHub, { role: 'HR', assigned_icao: null }, true],
  [atHub, { instance_id: 'another' }, true],
] as const)(
  "an employee's assignment %o is sent unless the server has it already (server's data: %o, sent: %s)",
  (placement, known, isTold) => {
    const employee = { instance_id: 'e', ...known } as ServerEmployee;
    expect(planAssignmentSync([placement], [employee])).toEqual(isTold ? [placement] : []);
  },
);

test("an employee's assignment that the server has refused is sent again", async () => {
  const gameServer = await startTestGameServer();
  const company = await openTestCompany(gameServer, (turn) => void employ(turn, 'DSP001'));
  const { accountId } = company.requestContext.capture();
  company.requestJournal.begin(V1_MUTATIONS.importEmployees, 'import-employees', { accountId });
  company.gameState.exec("UPDATE hired_employees SET status = 'ASSIGNED', assigned_icao = 'RKSI'");
  const tell = createAssignmentSync(company);
  gameServer.switches.refuse({ path: '/v1/employees/assign' });
  expect(await tell()).toMatchObject({ sent: 1, failed: 1 });
  expect(await tell()).toMatchObject({ sent: 1, failed: 0 });
  expect(await tell()).toMatchObject({ sent: 0 });
});
