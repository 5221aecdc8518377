/** A small padlock, before what the player's rating keeps from him. */
export const AcquisitionLockIcon = () => (
  <svg className="lock" viewBox="0 0 24 24" aria-hidden="true">
    <rect x="4" y="10" width="16" height="11" rx="3" />
    <path d="M8 10V7a4 4 0 0 1 8 0v3" />
  </svg>
);

/** Takes the two lines of a rating notice. */
export const AcquisitionRatingNotice = ({ message }: { readonly message: string }) => (
  <p className="rating-notice" role="status">
    <AcquisitionLockIcon />
    <span className="lines">{message}</span>
  </p>
);
