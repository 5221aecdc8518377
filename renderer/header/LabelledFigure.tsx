import type { ReactNode } from 'react';

interface Props {
  readonly label: string;
  readonly children: ReactNode;
  /** Whether the value has two lines. Then the label is beside it. */
  readonly isTall?: boolean;
}

export const LabelledFigure = ({ label, children, isTall = false }: Props) => (
  <div className={isTall ? 'figure tall' : 'figure'}>
    <small>{label}</small>
    <b>{children}</b>
  </div>
);
