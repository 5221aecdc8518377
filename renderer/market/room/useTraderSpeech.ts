/** What somebody behind a counter says: a line, its fading, and perhaps the next one. */
import { useEffect, useState } from 'react';
import { redrawWhileSeen } from '../../attention.ts';

const SHOWN_MS = 5000;
/** As long as the bubble's transition. */
const FADING_MS = 400;

interface Said {
  readonly place: number;
  readonly isFading: boolean;
  readonly goesOn: boolean;
}

/** `occasion` names the lines: with another one he begins anew, with none he is silent. `talksOn`: one line follows another. */
export const useTraderSpeech = <Line>(occasion: string | null, lines: readonly Line[], talksOn: boolean) => {
  const [said, setSaid] = useState<Said | null>(null);
  const count = lines.length;
  const sayAny = (goesOn: boolean) => setSaid({ place: Math.floor(Math.random() * count), isFading: false, goesOn });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the lines go with the occasion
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
    // To an empty room nobody talks on.
    return redrawWhileSeen(isFading ? FADING_MS : SHOWN_MS, step);
  }, [said, count]);

  return { line: said ? (lines[said.place] ?? null) : null, isFading: said?.isFading ?? false, answerClick: () => sayAny(false) };
};
