/** Plays the sound of a promotion, and reveals the outcome with its first chord. */
import { trackSoundVolume } from '../../sound/soundEffects.ts';

const sounds = {
  promoted: '/sounds/upgrade/Upgrade_Success_Mystic_Short.mp3',
  failed: '/sounds/upgrade/Upgrade_Failure_Mystic_Short.mp3',
} as const;

/** When the first chord comes, in seconds after the beginning of the sound. */
const CHORD_SEC = 1;
/** How long the outcome waits for a sound that doesn't play, in milliseconds. */
const PATIENCE_MS = 5000;

/** Calls `reveal` once: at the sound's first chord, or as soon as the sound fails. Returns the function that stops the sound. */
export const playPromotionSound = (outcome: keyof typeof sounds, reveal: () => void): (() => void) => {
  const audio = new Audio(sounds[outcome]);
  const volume = trackSoundVolume((level) => {
    audio.volume = level;
  });
  const stopWaiting = () => {
    clearInterval(looks);
    clearTimeout(patience);
  };
  let isWaiting = true;
  const show = () => {
    if (!isWaiting) return;
    isWaiting = false;
    stopWaiting();
    reveal();
  };
  const looks = setInterval(() => audio.currentTime >= CHORD_SEC && show(), 30);
  const giveUp = () => {
    volume.dispose();
    audio.pause();
    show();
  };
  const patience = setTimeout(giveUp, PATIENCE_MS);
  for (const end of ['ended', 'error', 'abort', 'pause']) audio.addEventListener(end, giveUp, { once: true });
  // If the player hasn't clicked anything yet, the browser might refuse to play sounds. Then the outcome is revealed at once.
  audio.play().catch(giveUp);
  return () => {
    isWaiting = false;
    stopWaiting();
    giveUp();
  };
};
