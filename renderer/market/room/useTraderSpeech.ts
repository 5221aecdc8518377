/** Chooses what a seller says. Each line fades after a while, and another one can follow. */
import { useEffect, useState } from 'react';
import { redrawPeriodicallyWhileSeen } from '../../attention.ts';

const SHOWN_MS = 5000;
/** How long a line takes to fade. This is a little longer than the speech bubble's transition in `room.css`. */
const FADING_MS = 400;

interface Said {
  readonly place: number;
  readonly isFading: boolean;
  readonly goesOn: boolean;
}

/**
 * Begins with a random line whenever `occasion` changes, and says nothing while it is null. With `talksOn`, more lines follow.
 */
export const useTraderSpeech = <Line>(occasion: string | null, lines: readonly Line[], talksOn: boolean) => {
  const [said, setSaid] = useState<Said | null>(null);
  const count = lines.length;
  const sayAny = (goesOn: boolean) => setSaid({ place: Math.floor(Math.random() * count), isFading: false, goesOn });

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new occasion starts the speech again
  useEffect(() => {
    if (occasion === null) return;
    sayAny(talksOn);
    return () => setSaid(null);
  }, [occasion]);

  useEffect(() => {
    if (!said) return;
    const { place, isFading, goesOn } = said;
    const next = goesOn ? { place: (place + 1) % count, isFading: false, goesOn } : null;
    const step = () => setSaid(isFading ? next : { ...said, isFading: true });
    // While nobody sees the window, the speech pauses.
    return redrawPeriodicallyWhileSeen(isFading ? FADING_MS : SHOWN_MS, step);
  }, [said, count]);

  return { line: said ? (lines[said.place] ?? null) : null, isFading: said?.isFading ?? false, answerClick: () => sayAny(false) };
};
