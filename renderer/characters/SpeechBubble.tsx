import './characters.css';
import type { Speech } from './useFadingSpeech.ts';

interface Props {
  readonly said: Speech | null;
  /** The class name by which `keepBubblePlaced` finds the bubble. */
  readonly className: string;
  /**
   * Called when the player closes a bubble with news. If absent, the bubble can't be closed, and stays until the next text
   * replaces it.
   */
  readonly onDismiss?: () => void;
}

export const SpeechBubble = ({ said, className, onDismiss }: Props) => {
  if (!said) return null;
  const classes = `${className} speech-bubble ${said.isFading ? 'fading' : ''}`;
  return said.isNews && onDismiss ? (
    <button key={said.text} type="button" className={classes} onClick={onDismiss}>
      {said.text}
      <i aria-hidden>×</i>
    </button>
  ) : (
    <p key={said.text} className={classes}>
      {said.text}
    </p>
  );
};
