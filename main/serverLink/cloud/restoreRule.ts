import type { CloudSaveStatus } from '../../../bridge/saves.ts';

export interface LocalSave {
  /** Whether the save belongs to the account that signs in. */
  readonly hasSameOwner: boolean;
  readonly hasGame: boolean;
  /** The revision of the backup that was last uploaded from this save, or restored into it. */
  readonly revision: unknown;
}

/** Whether the backup has to take the place of the local save. */
export const needsCloudSaveRestore = (
  { hasSameOwner, hasGame, revision }: LocalSave,
  cloud: Pick<CloudSaveStatus, 'exists' | 'revision'>,
): boolean => {
  if (!cloud.exists) return false;
  if (!Number.isSafeInteger(cloud.revision) || cloud.revision < 1) throw new Error('INVALID_CLOUD_REVISION');
  const localRevision = Number.isSafeInteger(revision) ? Math.max(0, Number(revision)) : 0;
  return !hasSameOwner || !hasGame || cloud.revision > localRevision;
};
