/** What lies over the company's screen. One dialog at a time. */
import { create } from 'zustand';
import { usePendingCrewAssignStore } from '../state/crewCommit.ts';
import { closeChooser, showHalf } from './assignments/assignments.ts';
import { commitDraft, seedDraft } from './assignments/crewDraft.ts';

export type CompanyDialog = 'rename' | 'community' | 'hub transfer' | 'office upgrade' | 'loans' | 'assets' | 'assignments';

interface Company {
  readonly dialog: CompanyDialog | null;
  /** The company has just moved into a larger office. */
  readonly upgraded: { readonly from: number; readonly to: number } | null;
}

export const useCompany = create<Company>(() => ({ dialog: null, upgraded: null }));

export const isCompanyCovered = ({ dialog, upgraded }: Company): boolean => dialog !== null || upgraded !== null;

export const openCompanyDialog = (dialog: CompanyDialog): void => useCompany.setState({ dialog });
/** The player closes what is open. */
export const closeCompanyDialog = (): void => useCompany.setState({ dialog: null });
/** An answer closes its own dialog: by now the player may be busy with another one. */
export const finishCompanyDialog = (own: CompanyDialog): void => {
  if (useCompany.getState().dialog === own) closeCompanyDialog();
};

export const showUpgradedOffice = (from: number, to: number): void => useCompany.setState({ upgraded: { from, to } });
export const closeUpgradedOffice = (): void => useCompany.setState({ upgraded: null });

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
  finishCompanyDialog('assignments');
};

/** The player leaves the screen. */
export const leaveCompany = (): void => {
  usePendingCrewAssignStore.getState().setDraftOpen(false);
  closeCompanyDialog();
  closeUpgradedOffice();
};
