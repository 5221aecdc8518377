import { IdleCharacterPortrait } from '../../characters/IdleCharacterPortrait.tsx';
import { useCharacterBubbleLayout } from '../../characters/useCharacterBubbleLayout.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import './room.css';
import { useTraderSpeech } from './useTraderSpeech.ts';

/** The class names by which `useCharacterBubbleLayout` finds the character and the speech bubble. */
const screens = {
  market: { figure: 'dealer', bubble: 'market-bubble' },
  shop: { figure: 'shopkeeper', bubble: 'shop-bubble' },
} as const;

interface Props {
  readonly screen: keyof typeof screens;
  readonly root: HTMLElement | null;
  readonly picture: string;
  readonly name: string;
  readonly role: string;
  /** When this text changes, the character begins to speak again. */
  readonly occasion: string;
  readonly lines: readonly TextKey[];
  readonly talksOn?: boolean;
}

/** Shows the character who sells here, and what they say. */
export const Trader = ({ screen, root, picture, name, role, occasion, lines, talksOn = false }: Props) => {
  const { line, isFading, answerClick } = useTraderSpeech(occasion, lines, talksOn);
  const { figure, bubble } = screens[screen];
  const text = line && t(line);
  useCharacterBubbleLayout(root, text, picture, screen);
  return (
    <>
      <button type="button" className={`trader ${figure}`} onClick={answerClick}>
        <IdleCharacterPortrait className="character" src={picture} alt={name} />
      </button>
      <p className="trader-plate">
        <small>{role}</small>
        {name}
      </p>
      {text && (
        <p key={text} className={`${bubble} speech-bubble lines ${isFading ? 'fading' : ''}`}>
          {text}
        </p>
      )}
    </>
  );
};
