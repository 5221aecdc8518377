import type { ReactNode } from 'react';

interface Props {
  /** Of the item, aircraft or seat. */
  readonly name: string;
  readonly className: string;
  readonly children: ReactNode;
}

/** The buttons for one thing among many. Whoever hears the game hears its name on the way in; nothing of it is drawn. */
export const Group = ({ name, className, children }: Props) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out like other boxes everywhere
  <div role="group" aria-label={name} className={className}>
    {children}
  </div>
);
