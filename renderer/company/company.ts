/** What lies over the company's screen. One dialog at a time. */
import { create } from 'zustand';
import { closeChooser, showHalf } from './assignments/assignments.ts';
import { usePendingCrewAssignStore } from './assignments/crewCommit.ts';
import { commitDraft, seedDraft } from './assignments/crewDraft.ts';

export type CompanyDialog = 'rename' | 'community' | 'hub transfer' | 'office upgrade' | 'loans' | 'assets' | 'assignments';

interface Company {
  readonly dialog: CompanyDialog | null;
  /** The company has just moved into a larger office. */
  readonly upgraded: { readonly from: number; readonly to: number } | null;
}

export const useCompany = create<Company>(() => ({ dialog: null, upgraded: null }));

export const openCompanyDialog = (dialog: CompanyDialog): void => useCompany.setState({ dialog });
export const closeCompanyDialog = (): void => useCompany.setState({ dialog: null, upgraded: null });

/** Not while the crew of a mission is being frozen for its departure. */
export const openAssignments = (): void => {
  const { departureInFlight, setDraftOpen } = usePendingCrewAssignStore.getState();
  if (departureInFlight) return;
  setDraftOpen(true);
  seedDraft();
  showHalf('crew');
  openCompanyDialog('assignments');
};

let isClosing = false;

/** The drafted crews take their seats first. When the server refuses them, the dialog stays and says why. */
export const closeAssignments = async (): Promise<void> => {
  if (isClosing) return;
  isClosing = true;
  const isDone = await commitDraft().finally(() => {
    isClosing = false;
  });
  if (!isDone) return showHalf('crew');
  usePendingCrewAssignStore.getState().setDraftOpen(false);
  closeChooser();
  if (useCompany.getState().dialog === 'assignments') closeCompanyDialog();
};

/** The player leaves the screen. */
export const leaveCompany = (): void => {
  usePendingCrewAssignStore.getState().setDraftOpen(false);
  closeCompanyDialog();
};
