/** Holds the crews as the player wants them. They are sent to the server together, when the player closes the dialog. */
import { create } from 'zustand';
import { type CrewDraft, changedCrews, getAllCrewsInDraft } from '../../../rules/staff/crewChangeDrafts.ts';
import { ANSWER_MISSING, usePendingCrewAssignStore } from '../../state/crewChanges.ts';
import { useStaffStore } from '../../state/staffStore.ts';

export const useCrewDraft = create<{ readonly draft: CrewDraft }>(() => ({ draft: new Map() }));

/** Fills the draft with the crews that were sent last, unless the server has accepted them. */
export const restoreDraft = (): void => {
  const { inFlight, unanswered, lastFailure } = usePendingCrewAssignStore.getState();
  useCrewDraft.setState({ draft: (inFlight ?? unanswered ?? lastFailure?.request)?.entries ?? new Map() });
};

/** Discards the drafted crews, so that the dialog shows everybody in their current seat. */
export const discardDraft = (): void => {
  useCrewDraft.setState({ draft: new Map() });
  usePendingCrewAssignStore.getState().dismissFailure();
};

/** If a crew change is on its way to the server, waits for the answer. */
export const waitForCrewChange = async (): Promise<void> => {
  const { inFlight, commit } = usePendingCrewAssignStore.getState();
  if (inFlight) await commit(inFlight);
};

/** Sends the drafted crews to the server. Returns true when the dialog can close. */
export const sendDraft = async (): Promise<boolean> => {
  // The player's own change of seat might still be under way, and only one crew change can be sent at a time.
  await waitForCrewChange();
  const { employees } = useStaffStore.getState();
  const entries = changedCrews(getAllCrewsInDraft(useCrewDraft.getState().draft, employees), employees);
  // While the player's mission departs, `commit` refuses even an empty request, and the dialog would stay open.
  if (entries.size > 0) {
    const result = await usePendingCrewAssignStore.getState().commit({ entries });
    if (!result.ok && result.code !== ANSWER_MISSING) return false;
  }
  discardDraft();
  return true;
};
