import { expect, test } from 'vitest';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

test.each([
  ['at a hub', { status: 'ASSIGNED', assigned_icao: 'RKPU' }, true],
  ['without a desk', { status: 'UNASSIGNED', assigned_icao: null }, false],
  ['at an airport without a hub', { status: 'ASSIGNED', assigned_icao: 'RJTT' }, false],
] as const)('the player can recruit only if a recruiter works at a hub (a recruiter %s)', async (_place, place, mayHire) => {
  const { useStaffStore, usePlayerStore } = await loadPage(null);
  const { openRecruitmentDialog, useGameDialog } = await import('./gameDialogs.ts');
  usePlayerStore.setState({ hubIcaos: ['RKPU'] });
  useStaffStore.setState({ employees: [castPartialObject({ role: 'HR', ...place })] });
  expect(openRecruitmentDialog()).toBe(mayHire);
  expect(useGameDialog.getState().open).toBe(mayHire ? 'recruitment' : 'no-recruiter');
});
