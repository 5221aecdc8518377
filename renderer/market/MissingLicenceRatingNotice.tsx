/** A small padlock that marks what the player's rating doesn't allow. */
export const AcquisitionLockIcon = () => (
  <svg className="lock" viewBox="0 0 24 24" aria-hidden="true">
    <rect x="4" y="10" width="16" height="11" rx="3" />
    <path d="M8 10V7a4 4 0 0 1 8 0v3" />
  </svg>
);

/** Shows why the player can't buy or lease an aircraft. Line breaks in `message` are kept. */
export const AcquisitionRatingNotice = ({ message }: { readonly message: string }) => (
  <p className="rating-notice" role="status">
    <AcquisitionLockIcon />
    <span className="lines">{message}</span>
  </p>
);
