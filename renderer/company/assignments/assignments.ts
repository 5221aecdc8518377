/** The dialog in which people are given their seats: which half shows, whose list is open, what was said last. */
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

/** Without `lasting` it goes by itself. */
export const reply = (ok: boolean, text: string, { lasting = false } = {}): void => {
  clearTimeout(fading);
  useAssignments.setState({ message: { ok, text } });
  // It may lie over the words.
  if (!ok) closeChooser();
  if (!lasting) fading = setTimeout(() => useAssignments.setState({ message: null }), SHOWN_MS);
};

export const closeChooser = (): void => useAssignments.setState({ openSeat: null });

/** Pressed again, the seat's list closes. */
export const toggleSeat = (seat: string, button: HTMLElement): void => {
  const isOpen = useAssignments.getState().openSeat === seat;
  useAssignments.setState(isOpen ? { openSeat: null } : { openSeat: seat, place: placeChooser(button) });
};

export const showHalf = (half: Assignments['half']): void => {
  clearTimeout(fading);
  useAssignments.setState({ half, openSeat: null, message: null });
};
