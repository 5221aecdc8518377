import { expect, test } from 'vitest';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { removeServerAbsentAssets } from './aircraftAndStaffNotOnServer.ts';

/** Creates a save with three aircraft and three employees. On the server, the company has only aircraft "a" and pilot "p". */
const createSave = () => {
  const { gameState: db, read } = createSaveWithSimulatedPage();
  db.exec(`
    INSERT INTO user_status (id, assigned_aircraft_id, active_mission_json, active_mission_phase)
      VALUES (1, 2, '{"selectedAircraftId":2}', 'FLYING');
    INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id, assigned_mechanic_id, reg, registration)
      VALUES (1, 'SP001', 'a', 12, 'HL1', NULL), (2, 'SP001', NULL, NULL, '', NULL), (3, 'SP001', 'sold', NULL, 'HL1', 'HL1');
    INSERT INTO hired_employees (hired_id, employee_id, role, server_instance_id, status, assigned_aircraft_id, pilot_slot,
      current_rating)
      VALUES (10, 'PLT001', 'PILOT', 'p', 'ASSIGNED', 2, 'CAPTAIN', ''), (11, 'PLT002', 'PILOT', NULL, 'UNASSIGNED', NULL, NULL, ''),
        (12, 'MEC001', 'MECHANIC', 'drawn', 'UNASSIGNED', NULL, NULL, '');
  `);
  return { db, read };
};

const state = {
  economy: {},
  migration: { economy_imported: true },
  aircraft: [{ instance_id: 'a' }],
  employees: [
    { instance_id: 'p', contract_status: 'CONTRACTED' },
    { instance_id: 'drawn', contract_status: 'PENDING' },
  ],
};
const asState = (fields: object) => fields as unknown as CompanyStateOnServer;

test("aircraft and staff that the server doesn't list are removed from the save, with every reference to them", () => {
  const { db, read } = createSave();
  removeServerAbsentAssets(db, asState(state));
  expect(read('SELECT id, assigned_mechanic_id, registration FROM owned_aircraft')).toEqual([
    { id: 1, assigned_mechanic_id: null, registration: 'HL1' },
  ]);
  expect(read('SELECT hired_id, status, assigned_aircraft_id, pilot_slot FROM hired_employees')).toEqual([
    { hired_id: 10, status: 'UNASSIGNED', assigned_aircraft_id: null, pilot_slot: null },
  ]);
  expect(read('SELECT assigned_aircraft_id, active_mission_json, active_mission_phase FROM user_status')).toEqual([
    { assigned_aircraft_id: null, active_mission_json: null, active_mission_phase: 'IDLE' },
  ]);
});

test.each([
  ['AUTHORITATIVE_STATE_MISSING', { economy: null }],
  ['AUTHORITATIVE_STATE_MISSING', { migration: { economy_imported: false } }],
  ['INCOMPLETE_ASSET_SNAPSHOT', { aircraft: undefined }],
  ['INVALID_ASSET_SNAPSHOT', { aircraft: [{ instance_id: 'a' }, { instance_id: 'a' }] }],
  ['INVALID_ASSET_SNAPSHOT', { employees: [{ instance_id: '', contract_status: 'CONTRACTED' }] }],
  ['INCOMPLETE_EMPLOYEE_ROSTER', { employees: [{ instance_id: 'p', contract_status: 'LEFT' }] }],
  ['INCOMPLETE_LOCAL_ASSET_PROJECTION', { aircraft: [{ instance_id: 'a' }, { instance_id: 'new' }] }],
])(
  "if the server's state is incomplete or invalid, nothing is removed from the save (error: %s, state with %o)",
  (code, wrong) => {
    const { db, read } = createSave();
    expect(() => removeServerAbsentAssets(db, asState({ ...state, ...wrong }))).toThrow(code);
    expect(read('SELECT count(*) AS left FROM owned_aircraft')).toEqual([{ left: 3 }]);
    expect(read("SELECT count(*) AS left FROM hired_employees WHERE employee_id <> 'HRM005'")).toEqual([{ left: 3 }]);
  },
);
