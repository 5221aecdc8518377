import { expect, test, vi } from 'vitest';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';
import { findChooserPositionFromEdges } from './chooserPosition.ts';

const person = (hired_id: number, role: 'HR' | 'MECHANIC', assigned_icao: string | null) =>
  castPartialObject<HiredEmployeeRow>({
    hired_id,
    role,
    assigned_icao,
    grade: 'C',
    current_level: hired_id,
    name: `No ${hired_id}`,
  }) as HiredEmployeeRow & { skills: string; name_jp: string };

const openHub = async (officeLevel: number, accepts: readonly boolean[]) => {
  const employees = [
    person(1, 'HR', 'RKPU'),
    person(2, 'HR', 'RKPU'),
    person(3, 'MECHANIC', 'RKPU'),
    person(4, 'MECHANIC', null),
  ];
  const answers = [...accepts];
  const asked = vi.fn();
  const page = await loadPage(
    { employees, hubs: ['RKPU'] },
    {
      employeeAssign: (hiredId, _, __, icao) => {
        asked(hiredId, icao);
        return Promise.resolve(answers.shift() ? { ok: true, data: { economy: null } } : { ok: false, code: 'NO_SEAT' });
      },
      writeProgressSync: () => ({ ok: true }),
      getMovementProjection: () => ({ epoch: '', sequence: 0, aircraft: [], employees, aiMissions: [] }),
    },
  );
  const { hydrateGameProgressStorage } = await import('../../state/gameProgressStorage.ts');
  hydrateGameProgressStorage({}, 'epoch');
  page.usePlayerStore.setState({ officeLevel });
  const find = (id: number) => page.useStaffStore.getState().employees.find(({ hired_id }) => hired_id === id);
  return { ...(await import('./hubSeatAssignment.ts')), ...(await import('./assignments.ts')), asked, find };
};

test('when the player moves an employee to the hub, the screen shows the move at once, and undoes it if the server refuses', async () => {
  const { assignToHub, usePendingHubStaffMoves, useAssignmentDialog, asked, find } = await openHub(1, [true, false]);
  const mechanic = find(4);
  if (!mechanic) throw new Error('NOBODY');
  const moving = assignToHub(mechanic, 'MECHANIC', 0);
  expect([...usePendingHubStaffMoves.getState().moving]).toEqual([
    [4, 'RKPU'],
    [3, null],
  ]);
  // A second click is ignored while the server hasn't answered yet.
  await assignToHub(mechanic, 'MECHANIC', 0);
  await moving;
  expect(asked.mock.calls).toEqual([
    [3, null],
    [4, 'RKPU'],
  ]);
  expect(usePendingHubStaffMoves.getState()).toMatchObject({ moving: new Map(), isBusy: false });
  expect(useAssignmentDialog.getState().message).toMatchObject({ ok: false });
});

test('when two HR employees swap desks, the new order is stored without a request to the server', async () => {
  const { assignToHub, readHrSeatOrder, asked, find } = await openHub(3, []);
  const second = find(2);
  if (second) await assignToHub(second, 'HR', 0);
  expect(asked).not.toHaveBeenCalled();
  expect(readHrSeatOrder()).toEqual(['local:2', 'local:1']);
});

test.each([
  ['room below', 200, { top: 266, maxHeight: 300 }],
  ['no room below', 500, { bottom: 274, maxHeight: 300 }],
])(
  'the list of employees for a seat opens below its button, or above the button if there is no room below (%s)',
  (_, top, place) => {
    const found = findChooserPositionFromEdges({ top, bottom: top + 60, left: 1300 }, { width: 1366, height: 768 });
    expect(found).toMatchObject({ ...place, left: 1094 });
  },
);
