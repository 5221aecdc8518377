import { useState } from 'react';
import { rememberFocus } from '../widgets/rememberFocus.ts';

interface Props {
  readonly label: string;
  readonly disabled?: boolean;
  readonly title?: string | undefined;
  readonly onAct: () => Promise<void>;
}

/** Shows a button that is disabled until its action has ended. */
export const AsyncButton = ({ label, disabled = false, title, onAct }: Props) => {
  const [isBusy, setIsBusy] = useState(false);
  const act = async () => {
    // The disabled button loses the focus, and may disappear after the answer. So the focus returns to the button's row.
    const returnToRow = rememberFocus();
    setIsBusy(true);
    await onAct().catch((error) => console.error('[hangar]', error));
    setIsBusy(false);
    returnToRow();
  };
  return (
    <button
      type="button"
      className="act"
      disabled={disabled || isBusy}
      aria-busy={isBusy}
      title={title}
      onClick={() => void act()}
    >
      {label}
    </button>
  );
};
