/** What the player has opened over the running game. One at a time. */
import { create } from 'zustand';
import { useStaffStore } from '../../employees/staffStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

export type GameDialog = 'settings' | 'mail' | 'quit' | 'recruitment' | 'no-recruiter';

export const useGameDialog = create<{ readonly open: GameDialog | null }>(() => ({ open: null }));

export const openDialog = (open: GameDialog): void => useGameDialog.setState({ open });
export const closeDialog = (): void => useGameDialog.setState({ open: null });

/** New people are drawn. Somebody at one of the hubs has to read the applications; without him the player is told so. */
export const askForRecruiter = (): boolean => {
  const { hubIcaos } = usePlayerStore.getState();
  const hasRecruiter = useStaffStore.getState().employees.some(({ role, status, assigned_icao }) => {
    return role === 'HR' && status === 'ASSIGNED' && assigned_icao !== null && hubIcaos.includes(assigned_icao);
  });
  openDialog(hasRecruiter ? 'recruitment' : 'no-recruiter');
  return hasRecruiter;
};
