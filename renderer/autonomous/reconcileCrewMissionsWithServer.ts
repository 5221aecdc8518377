import type { CrewMissionsReconciledWithServer } from '../../bridge/v1/autonomous.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';

const idsOf = (rows: readonly { readonly localId: number }[]): string => rows.map(({ localId }) => localId).join(',');

/** Describes for the log what has changed in the save. Returns null when the save and the server agreed already. */
const describeChanges = (summary: CrewMissionsReconciledWithServer): string | null => {
  const { progressed, linked, reconstructed, cleaned, statusMismatch, unmappable, onMissionAircraftIds } = summary;
  const changes = [progressed, linked, reconstructed, cleaned, statusMismatch, unmappable];
  if (changes.every(({ length }) => length === 0)) return null;
  const progress = progressed.map((row) => `${row.localId}:${Math.round(row.elapsedSec)}/${Math.round(row.totalSec)}`);
  const mismatches = statusMismatch.map((row) => `${row.localId}:${row.localStatus}->${row.serverStatus}`);
  return [
    `progressed=[${progress}]`,
    `linked=[${idsOf(linked)}]`,
    `reconstructed=[${idsOf(reconstructed)}]`,
    `cleaned=[${cleaned}]`,
    `statusMismatch=[${mismatches}]`,
    `onMissionAircraftIds=[${onMissionAircraftIds}]`,
  ].join(':');
};

/**
 * Makes the main process compare the hired crews' missions with the server's, and correct the save. Returns false when that has
 * failed. `reason` is for the log.
 */
export const reconcileAiWithServer = async (reason: string): Promise<boolean> => {
  const answer = await window.v1API.aiReconcile();
  if (!answer.ok) return false;
  const changes = describeChanges(answer.summary);
  if (changes) window.v1API.diagMark(`aiReconcile:${reason}:${changes}`);
  refreshMovementProjection();
  return true;
};
