/** Holds which dialog is open over the company's screen: only one at a time. */
import { create } from 'zustand';
import { usePendingCrewAssignStore } from '../state/crewCommit.ts';
import { closeChooser, showHalf } from './assignments/assignments.ts';
import { commitDraft, seedDraft } from './assignments/crewDraft.ts';

export type CompanyDialog = 'rename' | 'community' | 'hub transfer' | 'office upgrade' | 'loans' | 'assets' | 'assignments';

interface Company {
  readonly dialog: CompanyDialog | null;
  /** The levels of the old and the new office, when the company has just moved into a larger one. */
  readonly upgraded: { readonly from: number; readonly to: number } | null;
}

export const useCompany = create<Company>(() => ({ dialog: null, upgraded: null }));

export const isCompanyCovered = ({ dialog, upgraded }: Company): boolean => dialog !== null || upgraded !== null;

export const openCompanyDialog = (dialog: CompanyDialog): void => useCompany.setState({ dialog });
/** To be called when the player closes a dialog. */
export const closeCompanyDialog = (): void => useCompany.setState({ dialog: null });
/** Closes the dialog `own` after the server's answer, but not another dialog that the player has opened meanwhile. */
export const finishCompanyDialog = (own: CompanyDialog): void => {
  if (useCompany.getState().dialog === own) closeCompanyDialog();
};

export const showUpgradedOffice = (from: number, to: number): void => useCompany.setState({ upgraded: { from, to } });
export const closeUpgradedOffice = (): void => useCompany.setState({ upgraded: null });

/** Opens the dialog for assigning staff. Does nothing while a mission is departing, because its crew must not change any more. */
export const openAssignments = (): void => {
  const { departureInFlight, setDraftOpen } = usePendingCrewAssignStore.getState();
  if (departureInFlight) return;
  setDraftOpen(true);
  seedDraft();
  showHalf('crew');
  openCompanyDialog('assignments');
};

let isClosing = false;

/** Sends the drafted crews, then closes the dialog. When the server refuses them, the dialog stays and says why. */
export const closeAssignments = async (): Promise<void> => {
  if (isClosing) return;
  isClosing = true;
  const isDone = await commitDraft().finally(() => {
    isClosing = false;
  });
  if (!isDone) return showHalf('crew');
  usePendingCrewAssignStore.getState().setDraftOpen(false);
  closeChooser();
  finishCompanyDialog('assignments');
};

/** To be called when the player leaves the company's screen. */
export const leaveCompany = (): void => {
  usePendingCrewAssignStore.getState().setDraftOpen(false);
  closeCompanyDialog();
  closeUpgradedOffice();
};
