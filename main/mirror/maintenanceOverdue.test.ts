import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { localAircraftMaintenanceOverdue } from './maintenanceOverdue.ts';
import { insertMirrorRow } from './mirrorRows.ts';
import { setHub } from './writeMovementIntoSave.ts';

test.each(['[{"sk', '{}', '[null]'])('a mechanic with unreadable skills counts as one without skills (skills: %s)', (skills) => {
  const { gameState: db, reference } = createSaveWithSimulatedPage();
  const mechanic = {
    employee_id: 'MEC999',
    role: 'MECHANIC',
    status: 'ASSIGNED',
    assigned_icao: 'RKSI',
    current_rating: 'Single',
  } as const;
  insertMirrorRow(db, 'hired_employees', { ...mechanic, skills });
  setHub(db, 'RKSI');
  const isOverdue = (hobbs_hours: number) =>
    localAircraftMaintenanceOverdue(db, reference, {
      parked_icao: 'RKSI',
      category: 'Single Piston',
      hobbs_hours,
    } as OwnedAircraftRow);
  expect([isOverdue(1), isOverdue(1000)]).toEqual([false, true]);
});
