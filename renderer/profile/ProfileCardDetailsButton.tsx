interface Props {
  /** The title of the card that the button belongs to. */
  readonly of: string;
  /** The words on the button. */
  readonly children: string;
  /** Whether the card is unfolded. Left out when the button opens a dialog. */
  readonly isOpen?: boolean;
  readonly onClick: () => void;
}

/** Shows the button that opens the rest of a card. Screen readers also name the card, since many buttons have the same words. */
export const ProfileCardDetailsButton = ({ of, children, isOpen, onClick }: Props) => (
  <button type="button" className="quiet" aria-label={`${children} ${of}`} aria-expanded={isOpen} onClick={onClick}>
    {children}
  </button>
);
