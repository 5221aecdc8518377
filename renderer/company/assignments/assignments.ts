/**
 * Holds the state of the dialog for assigning staff: whether it shows the crews or the hub, the open list of people, and the last
 * message.
 */
import { create } from 'zustand';
import { type ChooserPosition, findChooserPositionForButton } from './chooserPosition.ts';

interface Assignments {
  readonly half: 'crew' | 'hub';
  /** Names the seat whose list of people is open. */
  readonly openSeat: string | null;
  readonly place: ChooserPosition | null;
  readonly message: { readonly ok: boolean; readonly text: string } | null;
}

export const useAssignmentDialog = create<Assignments>(() => ({ half: 'crew', openSeat: null, place: null, message: null }));

const SHOWN_MS = 2500;
let fading: ReturnType<typeof setTimeout> | undefined;

/** Shows a message in the dialog. Without `lasting` it disappears after a moment. */
export const showStaffAssignmentMessage = (ok: boolean, text: string, { lasting = false } = {}): void => {
  clearTimeout(fading);
  useAssignmentDialog.setState({ message: { ok, text } });
  // Closes the list of people, because it could cover the message.
  if (!ok) closeStaffChooser();
  if (!lasting) fading = setTimeout(() => useAssignmentDialog.setState({ message: null }), SHOWN_MS);
};

export const closeStaffChooser = (): void => useAssignmentDialog.setState({ openSeat: null });

/** Opens the list of people for a seat, or closes it when it is open. */
export const toggleStaffChooser = (seat: string, button: HTMLElement): void => {
  const isOpen = useAssignmentDialog.getState().openSeat === seat;
  useAssignmentDialog.setState(isOpen ? { openSeat: null } : { openSeat: seat, place: findChooserPositionForButton(button) });
};

export const showAssignmentTab = (half: Assignments['half']): void => {
  clearTimeout(fading);
  useAssignmentDialog.setState({ half, openSeat: null, message: null });
};
