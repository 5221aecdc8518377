import { type ReactNode, useEffect, useRef } from 'react';
import { useLayer } from '../../widgets/layers.ts';
import { closeStaffChooser, useAssignmentDialog } from './assignments.ts';
import { CHOOSER_WIDTH } from './chooserPosition.ts';
import './staffChooser.css';

interface Props {
  readonly seat: string;
  readonly label: string;
  readonly children: ReactNode;
}

/** Shows the list of people who can take a seat, beside the seat's button. The arrow keys move the focus through the list. */
export const StaffChooser = ({ seat, label, children }: Props) => {
  const place = useAssignmentDialog((dialog) => dialog.place);
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = box.current;
    element?.showPopover();
    // Another press of Enter must not choose the first person, who might pay for a journey to this aircraft.
    element?.focus({ preventScroll: true });
    return () => document.querySelector<HTMLElement>(`[data-seat="${seat}"]`)?.focus({ preventScroll: true });
  }, [seat]);
  useLayer(box, closeStaffChooser);
  const step = (forward: boolean) => {
    const choices = [...(box.current?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
    const now = choices.indexOf(document.activeElement as HTMLElement);
    (forward ? (choices[now + 1] ?? choices[0]) : (choices[now - 1] ?? choices.at(-1)))?.focus();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't lie over a dialog
    <div
      ref={box}
      popover="manual"
      role="group"
      aria-label={label}
      tabIndex={-1}
      className="seat-chooser"
      style={{ ...place, width: CHOOSER_WIDTH }}
      onKeyDown={(event) => {
        const { key } = event;
        if (key !== 'ArrowDown' && key !== 'ArrowUp') return;
        event.preventDefault();
        step(key === 'ArrowDown');
      }}
    >
      {children}
    </div>
  );
};
