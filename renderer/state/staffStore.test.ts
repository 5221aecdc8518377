import { expect, test } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

type Row = LoadSyncSnapshot['employees'][number];
const row = (columns: Partial<Row>) => castPartialObject<Row>({ hired_id: 1, assigned_aircraft_id: null, ...columns });

test.each<[Partial<{ [Column in keyof Row]: unknown }>, object]>([
  [
    { loyalty: 0, current_level: 0, gender: '' },
    { loyalty: 0, current_level: 0, gender: 'M' },
  ],
  [
    { loyalty: null, current_level: null, status: '' },
    { loyalty: 80, current_level: 1, status: 'UNASSIGNED' },
  ],
  [
    { skills: '{', assigned_aircraft_id: '12' },
    { skills: [], assigned_aircraft_id: 12 },
  ],
  [
    { assigned_aircraft_id: '', assigned_icao: '' },
    { assigned_aircraft_id: null, assigned_icao: null },
  ],
  [
    { skills: '[{"slot":1}]', current_rating: '' },
    { skills: [{ slot: 1 }], current_rating: null },
  ],
  [{ role: 'MECHANIC', init_rating: 'Piston', current_rating: 'Piston', current_level: 10 }, { current_rating: 'Jet' }],
])('the stored row %j becomes the employee %j', async (columns, employee) => {
  const { useStaffStore } = await loadPage({ employees: [row(columns as Partial<Row>)] });
  expect(useStaffStore.getState().employees).toMatchObject([employee]);
});

test('sample employees are shown while the company has no staff, and changes to them are never saved', async () => {
  const { useStaffStore, takeCalls, replaceSave } = await loadPage({ employees: [] });
  const store = useStaffStore.getState();
  expect(store.employees.map(({ hired_id }) => hired_id)).toEqual([1, 2, 3, 4, 5, 6]);
  store.grantLoyalty(1, -10);
  store.addDuplicateCard(2);
  store.strikeEmployee(3);
  store.assignPilot(1, 7, 'CAPTAIN');
  expect(useStaffStore.getState().employees[0]).toMatchObject({ loyalty: 82, pilot_slot: 'CAPTAIN' });
  expect(takeCalls()).toEqual([]);

  replaceSave({ employees: [row({ hired_id: 1, loyalty: 90 })] });
  store.reloadFromDb();
  store.grantLoyalty(1, 30);
  store.grantLoyalty(9, 30);
  expect(takeCalls()).toEqual([['upsertEmployee', { hired_id: 1, loyalty: 100 }]]);
});

test("a pilot who takes another pilot's seat moves to the aircraft's airport", async () => {
  const { useStaffStore, takeCalls } = await loadPage({
    aircraft: [castPartialObject<OwnedAircraftRow>({ id: 7, parked_icao: 'RJTT' })],
    employees: [
      row({ hired_id: 1, status: 'UNASSIGNED', assigned_icao: 'RKSI' }),
      row({ hired_id: 2, status: 'ASSIGNED', assigned_icao: 'RKPC', assigned_aircraft_id: 7, pilot_slot: 'CAPTAIN' }),
    ],
  });
  const { assignPilot } = useStaffStore.getState();
  assignPilot(1, 7, 'CAPTAIN');
  expect(takeCalls()).toEqual([
    ['assignPilot', { hired_id: 1, assigned_aircraft_id: 7, pilot_slot: 'CAPTAIN', status: 'ASSIGNED' }],
    ['assignStaff', { hired_id: 1, assigned_icao: 'RJTT', status: 'ASSIGNED' }],
    ['assignPilot', { hired_id: 2, assigned_aircraft_id: null, pilot_slot: null, status: 'UNASSIGNED' }],
    ['assignStaff', { hired_id: 2, assigned_icao: 'RKPC', status: 'UNASSIGNED' }],
  ]);
  assignPilot(1, null, null);
  expect(useStaffStore.getState().employees).toMatchObject([
    { assigned_aircraft_id: null, pilot_slot: null, status: 'UNASSIGNED', assigned_icao: 'RJTT' },
    { assigned_aircraft_id: null, pilot_slot: null, status: 'UNASSIGNED', assigned_icao: 'RKPC' },
  ]);
});

test('a new employee gets the `hired_id` that the save returns', async () => {
  const { useStaffStore, takeCalls } = await loadPage({ employees: [row({})] }, { upsertEmployee: async () => 12 });
  const { employees, hireEmployee } = useStaffStore.getState();
  const [colleague] = employees;
  if (!colleague) throw new Error('NO_STAFF');
  await hireEmployee({ ...colleague, hired_id: 0, employee_id: 'PLT001', loyalty: 80 });
  expect(takeCalls()).toMatchObject([['upsertEmployee', { hired_id: 0, employee_id: 'PLT001', skills: '[]' }]]);
  expect(useStaffStore.getState().employees.map(({ hired_id }) => hired_id)).toEqual([1, 12]);
});

test('the sample employees disappear when the first real employee is hired', async () => {
  const { useStaffStore } = await loadPage({ employees: [] }, { upsertEmployee: async () => 1 });
  const { employees, hireEmployee } = useStaffStore.getState();
  const [invented] = employees;
  if (!invented) throw new Error('NO_STAFF');
  const { isSample: _, ...real } = invented;
  await hireEmployee({ ...real, hired_id: 0, employee_id: 'PLT001' });
  expect(useStaffStore.getState().employees).toMatchObject([{ hired_id: 1, employee_id: 'PLT001' }]);
});

test('only one request about the same employee, such as a promotion, can be under way at a time', async () => {
  const { useStaffStore } = await loadPage({ employees: [row({})] });
  const { runEnhancementOnce } = await import('../staff/oneRequestPerEmployee.ts');
  let started = 0;
  let finish = (_: string): void => undefined;
  const operation = () => {
    started++;
    return new Promise<string>((resolve) => {
      finish = resolve;
    });
  };
  const same = [runEnhancementOnce(1, 'card', '', operation), runEnhancementOnce(1, 'card', '', operation)];
  expect(await runEnhancementOnce(1, 'swap', 'blocked', operation)).toBe('blocked');
  expect(useStaffStore.getState().enhancementPendingIds).toEqual([1]);
  finish('done');
  expect(await Promise.all(same)).toEqual(['done', 'done']);
  expect(started).toBe(1);
  expect(useStaffStore.getState().enhancementPendingIds).toEqual([]);

  const failing = () => Promise.reject(new Error('OFFLINE'));
  await expect(runEnhancementOnce(1, 'swap', '', failing)).rejects.toThrow('OFFLINE');
  expect(await runEnhancementOnce(1, 'swap', '', async () => 'again')).toBe('again');
});
