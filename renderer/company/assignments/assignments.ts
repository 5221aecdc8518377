/**
 * Holds the state of the dialog for assigning staff: whether it shows the crews or the hub, the open list of people, and the last
 * message.
 */
import { create } from 'zustand';
import { type ChooserPlace, placeChooser } from './placeChooser.ts';

interface Assignments {
  readonly half: 'crew' | 'hub';
  /** Names the seat whose list of people is open. */
  readonly openSeat: string | null;
  readonly place: ChooserPlace | null;
  readonly message: { readonly ok: boolean; readonly text: string } | null;
}

export const useAssignments = create<Assignments>(() => ({ half: 'crew', openSeat: null, place: null, message: null }));

const SHOWN_MS = 2500;
let fading: ReturnType<typeof setTimeout> | undefined;

/** Shows a message in the dialog. Without `lasting` it disappears after a moment. */
export const reply = (ok: boolean, text: string, { lasting = false } = {}): void => {
  clearTimeout(fading);
  useAssignments.setState({ message: { ok, text } });
  // Closes the list of people, because it could cover the message.
  if (!ok) closeChooser();
  if (!lasting) fading = setTimeout(() => useAssignments.setState({ message: null }), SHOWN_MS);
};

export const closeChooser = (): void => useAssignments.setState({ openSeat: null });

/** Opens the list of people for a seat, or closes it when it is open. */
export const toggleSeat = (seat: string, button: HTMLElement): void => {
  const isOpen = useAssignments.getState().openSeat === seat;
  useAssignments.setState(isOpen ? { openSeat: null } : { openSeat: seat, place: placeChooser(button) });
};

export const showHalf = (half: Assignments['half']): void => {
  clearTimeout(fading);
  useAssignments.setState({ half, openSeat: null, message: null });
};
