import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';

interface Props {
  readonly label: string;
  readonly children: ReactNode;
  /** Escape and a click beside the dialog. Without it only the dialog's own buttons end it. */
  readonly onDismiss?: (() => void) | undefined;
  readonly className?: string;
  /** For news that the player must hear at once: the id of what is read out after the label. */
  readonly describedBy?: string;
}

/** A modal dialog: everything behind it is out of reach, and the focus returns to where it was. */
export const Dialog = ({ label, children, onDismiss, className = '', describedBy }: Props) => {
  const dialog = useRef<HTMLDialogElement>(null);
  // A dialog that has already left the page gives no focus back.
  useLayoutEffect(() => {
    const element = dialog.current;
    element?.showModal();
    return () => element?.close();
  }, []);
  // A button that is disabled while it works loses the focus for good.
  useEffect(() => {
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
      onCancel={(event) => {
        event.preventDefault();
        onDismiss?.();
      }}
      onKeyDown={(event) => {
        // A second Escape would close the dialog past its "cancel" event.
        if (event.key !== 'Escape' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        event.stopPropagation();
        onDismiss?.();
      }}
      onMouseDown={(event) => event.target === event.currentTarget && onDismiss?.()}
    >
      <div className="dialog-content">{children}</div>
    </dialog>
  );
};
