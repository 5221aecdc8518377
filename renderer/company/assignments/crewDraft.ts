/** The crews as the player wants them. They reach the server together, when he closes the dialog. */
import { create } from 'zustand';
import { type CrewDraft, completeDraft } from '../../../rules/staff/crewPlacement.ts';
import { ANSWER_MISSING, usePendingCrewAssignStore } from '../../state/crewCommit.ts';
import { useStaffStore } from '../../state/staffStore.ts';

export const useCrewDraft = create<{ readonly draft: CrewDraft }>(() => ({ draft: new Map() }));

/** What is still on its way, or was refused, is the draft again. */
export const seedDraft = (): void => {
  const { inFlight, unanswered, lastFailure } = usePendingCrewAssignStore.getState();
  useCrewDraft.setState({ draft: (inFlight ?? unanswered ?? lastFailure?.request)?.entries ?? new Map() });
};

/** Everybody sits where the server has him. */
export const dropDraft = (): void => {
  useCrewDraft.setState({ draft: new Map() });
  usePendingCrewAssignStore.getState().dismissFailure();
};

/** Another change that is on its way comes first. */
export const waitForCommit = async (): Promise<void> => {
  const { inFlight, commit } = usePendingCrewAssignStore.getState();
  if (inFlight) await commit(inFlight);
};

/** True when the dialog may close. */
export const commitDraft = async (): Promise<boolean> => {
  // The player's own seat may be.
  await waitForCommit();
  const { commit } = usePendingCrewAssignStore.getState();
  const { draft } = useCrewDraft.getState();
  const result = await commit({ entries: completeDraft(draft, useStaffStore.getState().employees) });
  const isSent = result.ok || result.code === ANSWER_MISSING;
  if (isSent) useCrewDraft.setState({ draft: new Map() });
  return isSent;
};
