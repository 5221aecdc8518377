/** A long wait, and what it waits for. */
export const Waiting = ({ text }: { readonly text: string }) => (
  <p className="waiting" role="status">
    <span className="spinner" aria-hidden="true" />
    {text}
  </p>
);
