import { useEffect, useState } from 'react';
import { playSfx } from '../sound/soundEffects.ts';

/** The dialog has risen by then. */
const START_MS = 160;
const COUNT_MS = 1800;
const STEPS = 80;

/** Fast at first, slow at the end, and exact there. */
const countedAmount = (total: number, step: number): number =>
  step >= STEPS ? total : Math.round(total * (1 - (1 - step / STEPS) ** 3));

/** The money runs up before the player's eyes. Null until it begins: the other rows wait as long. */
export const useCountUp = (total: number): number | null => {
  const [amount, setAmount] = useState<number | null>(null);
  useEffect(() => {
    let sound: HTMLAudioElement | undefined;
    let steps: ReturnType<typeof setInterval> | undefined;
    const begin = () => {
      sound = playSfx('/sounds/ui/rewards.mp3');
      const startedAt = performance.now();
      setAmount(0);
      steps = setInterval(() => {
        // By the clock: a computer that flies as well is late with its timers.
        const step = Math.round(((performance.now() - startedAt) / COUNT_MS) * STEPS);
        setAmount(countedAmount(total, step));
        if (step >= STEPS) clearInterval(steps);
      }, COUNT_MS / STEPS);
    };
    const start = setTimeout(begin, START_MS);
    return () => {
      clearTimeout(start);
      clearInterval(steps);
      sound?.pause();
    };
  }, [total]);
  return amount;
};
