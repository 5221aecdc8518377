import { expect, test } from 'vitest';
import { type LocalSave, needsCloudSaveRestore } from './restoreRule.ts';

const played: LocalSave = { hasSameOwner: true, hasGame: true, revision: 5 };

test.each<[Partial<LocalSave>, number, boolean]>([
  [{}, 5, false],
  [{}, 6, true],
  [{ revision: null }, 1, true],
  [{ hasSameOwner: false }, 1, true],
  [{ hasGame: false }, 1, true],
])(
  'a backup replaces only a save that is older, has no game or belongs to another account (save %o, backup revision %i, replaced: %s)',
  (local, revision, isRestored) => {
    expect(needsCloudSaveRestore({ ...played, ...local }, { exists: true, revision })).toBe(isRestored);
  },
);

test('a backup without a valid revision causes an error', () => {
  expect(() => needsCloudSaveRestore(played, { exists: true, revision: 0 })).toThrow('INVALID_CLOUD_REVISION');
  expect(needsCloudSaveRestore({ ...played, hasGame: false }, { exists: false, revision: 0 })).toBe(false);
});
