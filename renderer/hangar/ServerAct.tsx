import { useState } from 'react';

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
    setIsBusy(true);
    await onAct().catch((error) => console.error('[hangar]', error));
    setIsBusy(false);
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
