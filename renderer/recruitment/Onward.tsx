import type { ReactNode } from 'react';

/** A `ref`. */
export const takeFocus = (element: HTMLElement | null): void => element?.focus({ preventScroll: true });

interface Props {
  readonly children: ReactNode;
  readonly onClick: () => void;
}

/** Leads on through the show. It has the focus from the start, so that Enter leads on too. */
export const Onward = ({ children, onClick }: Props) => (
  <button ref={takeFocus} type="button" className="primary" onClick={onClick}>
    {children}
  </button>
);
