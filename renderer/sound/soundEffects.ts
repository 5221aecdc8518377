/** Plays short and ambient sounds at the effects volume, and follows the volume while they play. */
import { loadSettings } from '../state/settingsRecord.ts';

/**
 * Sets the volume of one sound. `volume` is the player's setting, from 0 to 1. The function can make its sound quieter than that.
 */
type Apply = (volume: number) => void;

const playing = new Set<Apply>();

export const getSfxVolume01 = (): number => Math.min(1, Math.max(0, loadSettings().sfxVolume / 100));

const applyCurrentSfxVolume = (): void => {
  const volume = getSfxVolume01();
  for (const apply of playing) apply(volume);
};

export const trackSoundVolume = (apply: Apply) => {
  const refresh = () => apply(getSfxVolume01());
  // This line runs for each sound, but the browser adds the same listener only once.
  window.addEventListener('wl:settings-changed', applyCurrentSfxVolume);
  playing.add(apply);
  refresh();
  return { refresh, dispose: () => void playing.delete(apply) };
};

const ends = ['ended', 'pause', 'error', 'abort'] as const;

/** Plays a sound at once. To cut it short, pause the returned element. */
export const playSfx = (path: string): HTMLAudioElement => {
  const audio = new Audio(path);
  const binding = trackSoundVolume((volume) => {
    audio.volume = volume;
  });
  const release = () => {
    binding.dispose();
    for (const end of ends) audio.removeEventListener(end, release);
  };
  for (const end of ends) audio.addEventListener(end, release);
  audio.play().catch(release);
  return audio;
};
