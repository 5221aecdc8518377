import type { ReactNode } from 'react';

interface Props {
  readonly label: string;
  readonly children: ReactNode;
  /** The value has two lines itself: the label stands beside it. */
  readonly isTall?: boolean;
}

/** A quiet label and its strong value. */
export const Figure = ({ label, children, isTall = false }: Props) => (
  <div className={isTall ? 'figure tall' : 'figure'}>
    <small>{label}</small>
    <b>{children}</b>
  </div>
);
