import { expect, test } from 'vitest';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import { buildAssignmentPayloads, type PlacedEmployee, planAssignmentSync } from './assignmentSync.ts';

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
