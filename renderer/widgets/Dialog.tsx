import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useLayer } from './layers.ts';
import { rememberRow } from './rememberRow.ts';

interface Props {
  readonly label: string;
  readonly children: ReactNode;
  /** The way back, and a press beside the dialog. Without it only the dialog's own buttons end it. */
  readonly onDismiss?: (() => void) | undefined;
  readonly className?: string;
  /** For news that the player must hear at once: the id of what is read out after the label. */
  readonly describedBy?: string;
}

/** A modal dialog: everything behind it is out of reach, and the focus returns to where it was. */
export const Dialog = ({ label, children, onDismiss, className = '', describedBy }: Props) => {
  const dialog = useRef<HTMLDialogElement>(null);
  const [returnToRow] = useState(rememberRow);
  useEffect(() => returnToRow, [returnToRow]);
  /** Leads back to the row that last had the focus in a list of the dialog's own. */
  const returnToOwnRow = useRef<(() => void) | null>(null);
  // A dialog that has already left the page gives no focus back.
  useLayoutEffect(() => {
    const element = dialog.current;
    element?.showModal();
    return () => element?.close();
  }, []);
  // Right after it is shown: the browser draws dialogs in that order too.
  useLayer(dialog, () => onDismiss?.());
  // A button that is disabled while it works, or gone afterwards, loses the focus for good.
  useEffect(() => {
    returnToOwnRow.current?.();
    if (document.activeElement !== document.body) return;
    dialog.current?.querySelector<HTMLElement>(':is(button, input, textarea):enabled')?.focus({ preventScroll: true });
  });
  return (
    <dialog
      ref={dialog}
      role={describedBy ? 'alertdialog' : undefined}
      aria-label={label}
      aria-describedby={describedBy}
      className={`dialog ${className}`}
      // What closes it is decided above, whatever the browser would do by itself.
      onCancel={(event) => event.preventDefault()}
      onFocus={({ target }) => {
        if (target.closest('li')) returnToOwnRow.current = rememberRow();
      }}
      onMouseDown={({ button, target, currentTarget }) => button === 0 && target === currentTarget && onDismiss?.()}
    >
      <div className="dialog-content">{children}</div>
    </dialog>
  );
};
