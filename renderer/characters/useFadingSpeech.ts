/** Words that fade by themselves. News stay until the player has read them. */
import { useEffect, useState } from 'react';

const SHOWN_MS = 4000;
/** As long as the bubble's transition. */
const FADE_MS = 300;

export interface Speech {
  readonly text: string;
  readonly isNews?: boolean;
  readonly isFading?: boolean;
}

export const useFadingSpeech = () => {
  const [said, say] = useState<Speech | null>(null);
  useEffect(() => {
    if (!said || (said.isNews && !said.isFading)) return;
    const next = said.isFading ? null : { ...said, isFading: true };
    const timer = setTimeout(() => say(next), said.isFading ? FADE_MS : SHOWN_MS);
    return () => clearTimeout(timer);
  }, [said]);
  return { said, say, dismiss: () => say((speech) => speech && { ...speech, isFading: true }) };
};
