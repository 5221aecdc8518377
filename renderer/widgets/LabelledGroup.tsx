import type { ReactNode } from 'react';

interface Props {
  /** The name of the item, aircraft or seat that the buttons are for. */
  readonly name: string;
  readonly className: string;
  readonly children: ReactNode;
}

/** Groups the buttons that belong to one of several items. Screen readers say the item's `name` first. The group is invisible. */
export const LabelledGroup = ({ name, className, children }: Props) => (
  // biome-ignore lint/a11y/useSemanticElements: not every browser can lay out a fieldset like other elements
  <div role="group" aria-label={name} className={className}>
    {children}
  </div>
);
