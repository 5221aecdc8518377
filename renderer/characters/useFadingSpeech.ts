/** Keeps what a character says. Ordinary lines fade by themselves, and news stay until the player closes them. */
import { useEffect, useState } from 'react';

const SHOWN_MS = 4000;
/** How long a speech bubble takes to fade out. `characters.css` uses the same duration. */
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
