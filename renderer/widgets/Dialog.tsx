import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useLayer } from './layers.ts';
import { rememberFocus } from './rememberFocus.ts';

interface Props {
  readonly label: string;
  readonly children: ReactNode;
  /** Called when the player goes back, or clicks beside the dialog. If absent, only the dialog's own buttons close the dialog. */
  readonly onDismiss?: (() => void) | undefined;
  readonly className?: string;
  /** The id of the text that a screen reader reads after the label. To be set only for news that the player must hear at once. */
  readonly describedBy?: string;
}

/** Shows a modal dialog: everything behind it is out of reach. When it closes, the focus returns to where it was before. */
export const Dialog = ({ label, children, onDismiss, className = '', describedBy }: Props) => {
  const dialog = useRef<HTMLDialogElement>(null);
  const [returnToRow] = useState(rememberFocus);
  useEffect(() => returnToRow, [returnToRow]);
  /** If the focus was last in a list inside the dialog, this returns it to the same row. */
  const returnToOwnRow = useRef<(() => void) | null>(null);
  // This has to be a layout effect: a dialog that has already left the page doesn't return the focus.
  useLayoutEffect(() => {
    const element = dialog.current;
    element?.showModal();
    // Otherwise `dialog-content` would have the focus now, and would keep it.
    element?.focus();
    return () => element?.close();
  }, []);
  // `useLayer` comes after `showModal`, so that `layers` has the same order as the browser's stack of dialogs.
  useLayer(dialog, () => onDismiss?.());
  // A button that is disabled or removed loses the focus. So after each change, the first button or field gets the focus. In a
  // dialog with a close button, the first button might delete something or close the dialog, so the dialog itself gets the focus.
  useEffect(() => {
    const element = dialog.current;
    returnToOwnRow.current?.();
    if (document.activeElement !== document.body && document.activeElement !== element) return;
    const first = element?.querySelector<HTMLElement>(':is(button, input, textarea):enabled');
    (element?.querySelector('.close') ? element : first)?.focus({ preventScroll: true });
  });
  return (
    <dialog
      ref={dialog}
      role={describedBy ? 'alertdialog' : undefined}
      aria-label={label}
      aria-describedby={describedBy}
      className={`dialog ${className}`}
      tabIndex={-1}
      // The browser must not close the dialog by itself. `useLayer` decides what the Escape key does.
      onCancel={(event) => event.preventDefault()}
      onFocus={({ target }) => {
        if (target.closest('li')) returnToOwnRow.current = rememberFocus();
      }}
      onMouseDown={({ button, target, currentTarget }) => button === 0 && target === currentTarget && onDismiss?.()}
    >
      {/* A click on a text gives the focus to this element. It stays here, so that the next key doesn't press a button. */}
      <div className="dialog-content" tabIndex={-1}>
        {children}
      </div>
    </dialog>
  );
};
