interface Props {
  /** The title of its card. */
  readonly of: string;
  /** What is written on it. */
  readonly children: string;
  /** Left out when it opens a dialog. */
  readonly isOpen?: boolean;
  readonly onClick: () => void;
}

/** Leads to the rest of a card. Most cards write the same on it: whoever hears the game hears the card's title with it. */
export const CardButton = ({ of, children, isOpen, onClick }: Props) => (
  <button type="button" className="quiet" aria-label={`${children} ${of}`} aria-expanded={isOpen} onClick={onClick}>
    {children}
  </button>
);
