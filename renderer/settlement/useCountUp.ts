import { useEffect, useState } from 'react';
import { playSfx } from '../sound/soundEffects.ts';

/** The time until the count begins. By then the dialog's opening animation is over. */
const START_MS = 160;
const COUNT_MS = 1800;
const STEPS = 80;

/** Returns the amount to show after `step` steps. It rises fast at first, then more and more slowly up to `total`. */
const countedAmount = (total: number, step: number): number =>
  step >= STEPS ? total : Math.round(total * (1 - (1 - step / STEPS) ** 3));

/**
 * Returns an amount that counts up to `total`. Returns null until the count begins, so that the caller can hide all amounts until
 * then.
 */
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
        // The clock decides the step, because timers run late while the simulator keeps the computer busy.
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
