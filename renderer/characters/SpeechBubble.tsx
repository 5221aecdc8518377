import './characters.css';
import type { Speech } from './useFadingSpeech.ts';

interface Props {
  readonly said: Speech | null;
  /** By which the screen's bubble is found and placed. */
  readonly className: string;
  /** Ends news. Without it they stay until there is something else to say. */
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
