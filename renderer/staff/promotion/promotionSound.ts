/** A promotion is heard before it is seen. */
import { trackSoundVolume } from '../../sound/soundEffects.ts';

const sounds = {
  promoted: '/sounds/upgrade/Upgrade_Success_Mystic_Short.mp3',
  failed: '/sounds/upgrade/Upgrade_Failure_Mystic_Short.mp3',
} as const;

/** Seconds of the sound until its first chord. */
const CHORD_SEC = 1;
/** By then a sound that can't be heard has held up the news long enough. */
const PATIENCE_MS = 5000;

/** `reveal` runs once, with the chord, or as soon as there will be no sound. The answer ends both, without revealing. */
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
  // Refused as long as the page has not been touched.
  audio.play().catch(giveUp);
  return () => {
    isWaiting = false;
    stopWaiting();
    giveUp();
  };
};
