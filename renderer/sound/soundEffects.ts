/** Every short or ambient sound plays at the effects volume, and follows it while it plays. */
import { loadSettings } from '../state/settingsRecord.ts';

/** Takes a volume from 0 to 1 and gives it to a sound, scaled as that sound needs. */
type Apply = (volume: number) => void;

const playing = new Set<Apply>();

export const getSfxVolume01 = (): number => Math.min(1, Math.max(0, loadSettings().sfxVolume / 100));

const applyCurrentSfxVolume = (): void => {
  const volume = getSfxVolume01();
  for (const apply of playing) apply(volume);
};

export const trackSoundVolume = (apply: Apply) => {
  const refresh = () => apply(getSfxVolume01());
  // Once, however often it is asked for.
  window.addEventListener('wl:settings-changed', applyCurrentSfxVolume);
  playing.add(apply);
  refresh();
  return { refresh, dispose: () => void playing.delete(apply) };
};

const ends = ['ended', 'pause', 'error', 'abort'] as const;

/** Plays at once. Whoever wants the sound cut short pauses the element. */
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
