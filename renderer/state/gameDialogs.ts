/** Remembers which dialog the player has opened over the running game. Only one can be open at a time. */
import { create } from 'zustand';
import { hasRecruiter } from '../../rules/company/hrEmployeeSeating.ts';
import { usePlayerStore } from './playerStore.ts';
import { useStaffStore } from './staffStore.ts';

export type GameDialog = 'settings' | 'mail' | 'quit' | 'recruitment' | 'no-recruiter';

export const useGameDialog = create<{ readonly open: GameDialog | null }>(() => ({ open: null }));

export const openDialog = (open: GameDialog): void => useGameDialog.setState({ open });
export const closeDialog = (): void => useGameDialog.setState({ open: null });

/**
 * Opens the recruitment dialog, or a dialog that says that the company lacks a recruiter. Returns whether the player can recruit.
 */
export const openRecruitmentDialog = (): boolean => {
  const canRecruit = hasRecruiter(useStaffStore.getState().employees, usePlayerStore.getState().hubIcaos);
  openDialog(canRecruit ? 'recruitment' : 'no-recruiter');
  return canRecruit;
};
