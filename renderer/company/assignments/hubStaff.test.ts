import { expect, test, vi } from 'vitest';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { loadPage, partly } from '../../state/testPage.ts';
import { findChooserPlace } from './placeChooser.ts';

const person = (hired_id: number, role: 'HR' | 'MECHANIC', assigned_icao: string | null) =>
  partly<HiredEmployeeRow>({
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
  return { ...(await import('./hubStaff.ts')), ...(await import('./assignments.ts')), asked, find };
};

test('a move shows at once, and is undone with a word when the server refuses it', async () => {
  const { assignToHub, useHubMoves, useAssignments, asked, find } = await openHub(1, [true, false]);
  const mechanic = find(4);
  if (!mechanic) throw new Error('NOBODY');
  const moving = assignToHub(mechanic, 'MECHANIC', 0);
  expect([...useHubMoves.getState().moving]).toEqual([
    [4, 'RKPU'],
    [3, null],
  ]);
  // A second click while the server is asked.
  await assignToHub(mechanic, 'MECHANIC', 0);
  await moving;
  expect(asked.mock.calls).toEqual([
    [3, null],
    [4, 'RKPU'],
  ]);
  expect(useHubMoves.getState()).toMatchObject({ moving: new Map(), isBusy: false });
  expect(useAssignments.getState().message).toMatchObject({ ok: false });
});

test('two clerks change desks among themselves, and it stays so', async () => {
  const { assignToHub, readHrSeatOrder, asked, find } = await openHub(3, []);
  const second = find(2);
  if (second) await assignToHub(second, 'HR', 0);
  expect(asked).not.toHaveBeenCalled();
  expect(readHrSeatOrder()).toEqual(['local:2', 'local:1']);
});

test.each([
  ['below, where there is room', 200, { top: 266, maxHeight: 300 }],
  ['above, near the lower edge', 500, { bottom: 274, maxHeight: 300 }],
])('a seat’s list opens %s, and inside the window', (_, top, place) => {
  const found = findChooserPlace({ top, bottom: top + 60, left: 1300 }, { width: 1366, height: 768 });
  expect(found).toMatchObject({ ...place, left: 1094 });
});
