import { useEffect, useState } from 'react';
import { playSfx } from '../../hub/soundEffects.ts';

const START_MS = 80;
const COUNT_MS = 1800;
const STEPS = 80;

/** Fast at first, slow at the end, and exact there. */
export const countedAmount = (total: number, step: number): number =>
  step >= STEPS ? total : Math.round(total * (1 - (1 - step / STEPS) ** 3));

/**
 * The money runs up before the player's eyes, once. Null until it begins: the other rows wait as long. `isHeld`: another
 * dialog lies over this one; it also begins when such a one says that it has closed.
 */
export const useCountUp = (total: number, isHeld: boolean): number | null => {
  const [hasBegun, setHasBegun] = useState(false);
  const [amount, setAmount] = useState<number | null>(null);

  useEffect(() => {
    if (hasBegun) return;
    const begin = () => setHasBegun(true);
    const timer = isHeld ? undefined : setTimeout(begin, START_MS);
    window.addEventListener('wl:overlay-closed', begin);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('wl:overlay-closed', begin);
    };
  }, [isHeld, hasBegun]);

  useEffect(() => {
    if (!hasBegun) return;
    const sound = playSfx('/sounds/ui/rewards.mp3');
    let step = 0;
    setAmount(0);
    const timer = setInterval(() => {
      step += 1;
      setAmount(countedAmount(total, step));
      if (step >= STEPS) clearInterval(timer);
    }, COUNT_MS / STEPS);
    return () => {
      clearInterval(timer);
      sound.pause();
      sound.currentTime = 0;
    };
  }, [hasBegun, total]);
  return amount;
};
