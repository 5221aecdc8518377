import { useState } from 'react';
import { useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { t } from '../../texts/texts.ts';

interface Props {
  readonly label: string;
  /** The button's text after the first click. */
  readonly question: string;
  readonly disabled: boolean;
  readonly onConfirm: () => void;
}

/** A button that acts at the second click. If it loses the focus in between, the player has to click twice again. */
export const TwoClickButton = ({ label, question, disabled, onConfirm }: Props) => {
  const [isAsked, setIsAsked] = useState(false);
  const isOnline = useServerOnline();
  const isLocked = isAsked && !isOnline;
  const press = () => {
    if (isAsked) onConfirm();
    setIsAsked(!isAsked);
  };
  return (
    <button
      type="button"
      className={isAsked ? 'primary' : 'quiet'}
      disabled={disabled || isLocked}
      title={isLocked ? t('srv_action_locked') : undefined}
      onClick={press}
      onBlur={() => setIsAsked(false)}
    >
      {isAsked && !disabled ? question : label}
    </button>
  );
};
