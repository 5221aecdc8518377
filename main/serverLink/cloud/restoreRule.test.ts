import { expect, test } from 'vitest';
import { type LocalSave, needsCloudSaveRestore } from './restoreRule.ts';

const played: LocalSave = { hasSameOwner: true, hasGame: true, revision: 5 };

test.each<[Partial<LocalSave>, number, boolean]>([
  [{}, 5, false],
  [{}, 6, true],
  [{ revision: null }, 1, true],
  [{ hasSameOwner: false }, 1, true],
  [{ hasGame: false }, 1, true],
])('with %o a backup of revision %i is restored: %s', (local, revision, isRestored) => {
  expect(needsCloudSaveRestore({ ...played, ...local }, { exists: true, revision })).toBe(isRestored);
});

test('a backup whose revision makes no sense is neither taken nor passed over', () => {
  expect(() => needsCloudSaveRestore(played, { exists: true, revision: 0 })).toThrow('INVALID_CLOUD_REVISION');
  expect(needsCloudSaveRestore({ ...played, hasGame: false }, { exists: false, revision: 0 })).toBe(false);
});
