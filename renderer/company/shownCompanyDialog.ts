/** Holds which dialog is open over the company's screen: only one at a time. */
import { create } from 'zustand';
import { usePendingCrewAssignStore } from '../state/crewChanges.ts';
import { closeStaffChooser, showAssignmentTab } from './assignments/assignments.ts';
import { restoreDraft, sendDraft } from './assignments/crewDraft.ts';

export type CompanyDialog = 'rename' | 'community' | 'hub transfer' | 'office upgrade' | 'loans' | 'assets' | 'assignments';

interface CompanyDialogState {
  readonly dialog: CompanyDialog | null;
  /** The levels of the old and the new office, when the company has just moved into a larger one. */
  readonly upgraded: { readonly from: number; readonly to: number } | null;
}

export const useCompanyDialog = create<CompanyDialogState>(() => ({ dialog: null, upgraded: null }));

export const isCompanyScreenCovered = ({ dialog, upgraded }: CompanyDialogState): boolean => dialog !== null || upgraded !== null;

export const openCompanyDialog = (dialog: CompanyDialog): void => useCompanyDialog.setState({ dialog });
/** To be called when the player closes a dialog. */
export const closeCompanyDialog = (): void => useCompanyDialog.setState({ dialog: null });
/** Closes the dialog `own` after the server's answer, but not another dialog that the player has opened meanwhile. */
export const closeDialogAfterAnswer = (own: CompanyDialog): void => {
  if (useCompanyDialog.getState().dialog === own) closeCompanyDialog();
};

export const showOfficeUpgradeNotice = (from: number, to: number): void => useCompanyDialog.setState({ upgraded: { from, to } });
export const closeOfficeUpgradeNotice = (): void => useCompanyDialog.setState({ upgraded: null });

/** Opens the dialog for assigning staff. Does nothing while a mission is departing, because its crew must not change any more. */
export const openAssignmentDialog = (): void => {
  if (usePendingCrewAssignStore.getState().departureInFlight) return;
  restoreDraft();
  showAssignmentTab('crew');
  openCompanyDialog('assignments');
};

let isClosing = false;

/** Sends the drafted crews, then closes the dialog. When the server refuses them, the dialog stays and says why. */
export const closeAssignmentDialog = async (): Promise<void> => {
  if (isClosing) return;
  isClosing = true;
  const isDone = await sendDraft().finally(() => {
    isClosing = false;
  });
  if (!isDone) return showAssignmentTab('crew');
  closeStaffChooser();
  closeDialogAfterAnswer('assignments');
};

/** To be called when the company's screen closes. */
export const leaveCompanyScreen = (): void => {
  // A failed mission leads to another screen even if this dialog is open. The player was told that closing it confirms the crews.
  if (useCompanyDialog.getState().dialog === 'assignments') void sendDraft();
  closeCompanyDialog();
  closeOfficeUpgradeNotice();
};
