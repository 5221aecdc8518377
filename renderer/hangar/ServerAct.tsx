import { useState } from 'react';
import { rememberRow } from '../widgets/rememberRow.ts';

interface Props {
  readonly label: string;
  readonly disabled?: boolean;
  readonly title?: string | undefined;
  readonly onAct: () => Promise<void>;
}

/** A card's button for what only the server can do: until it has answered, nobody can ask again. */
export const ServerAct = ({ label, disabled = false, title, onAct }: Props) => {
  const [isBusy, setIsBusy] = useState(false);
  const act = async () => {
    // The button loses the focus while it is disabled, and is gone once the server has agreed.
    const returnToRow = rememberRow();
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
