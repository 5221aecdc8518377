import type { ReactNode } from 'react';

/** A `ref` that gives the focus to its element. */
export const takeFocus = (element: HTMLElement | null): void => element?.focus({ preventScroll: true });

interface Props {
  readonly children: ReactNode;
  readonly onClick: () => void;
}

/** Shows the button with which the player continues. It gets the focus when it appears, so that Enter presses it. */
export const NextButton = ({ children, onClick }: Props) => (
  <button ref={takeFocus} type="button" className="primary" onClick={onClick}>
    {children}
  </button>
);
