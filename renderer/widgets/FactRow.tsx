import type { ReactNode } from 'react';

interface Props {
  readonly name: string;
  readonly children: ReactNode;
  readonly className?: string | undefined;
}

/** Shows one line of a `<dl>`. */
export const FactRow = ({ name, children, className }: Props) => (
  <div className={className}>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);
