/** Shows a spinner, and the text that says what the player is waiting for. */
export const Waiting = ({ text }: { readonly text: string }) => (
  <p className="waiting" role="status">
    <span className="spinner" aria-hidden="true" />
    {text}
  </p>
);
