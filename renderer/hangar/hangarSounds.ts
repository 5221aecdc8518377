/** The hangar is never silent, and somebody works when there is work. */
import { useEffect } from 'react';
import { playSfx, trackSoundVolume } from '../sound/soundEffects.ts';
import { useMaintenanceStore } from './maintenanceSessions.ts';

/** Behind everything else. */
const LOUDNESS = 0.25;

const ambience = '/sounds/hangar/hangar_ambience_random.mp3';
const work = ['/sounds/hangar/hangar_ambience01.mp3', '/sounds/hangar/hangar_ambience02.mp3'] as const;

const playQuietly = (path: string) => {
  const audio = new Audio(path);
  const { dispose } = trackSoundVolume((volume) => {
    audio.volume = LOUDNESS * volume;
  });
  const leaving = new AbortController();
  const stop = () => {
    dispose();
    leaving.abort();
    audio.pause();
  };
  // Refused as long as the page has not been touched.
  const play = () => void audio.play().catch(() => undefined);
  return { audio, play, stop, untilStop: { signal: leaving.signal } };
};

/** Begins anywhere, so that no two visits sound the same. */
export const startAmbience = (): (() => void) => {
  const { audio, play, stop, untilStop } = playQuietly(ambience);
  audio.loop = true;
  audio.addEventListener(
    'loadedmetadata',
    () => {
      if (Number.isFinite(audio.duration)) audio.currentTime = Math.random() * audio.duration;
      play();
    },
    // Who leaves at once has left before the sound is there.
    { once: true, ...untilStop },
  );
  return stop;
};

/** Once for each stretch of work. */
const startWork = (): (() => void) => {
  const { play, stop } = playQuietly(work[Math.random() < 0.5 ? 0 : 1]);
  play();
  return stop;
};

export const useHangarSounds = (): void => {
  const isWorking = useMaintenanceStore(({ maintenanceSessions }) =>
    Object.values(maintenanceSessions).some(({ completionResult }) => !completionResult),
  );
  useEffect(startAmbience, []);
  useEffect(() => (isWorking ? startWork() : undefined), [isWorking]);
};

/** The tools are laid out. */
export const playMaintenanceStart = (): void => {
  const press = playSfx('/sounds/hangar/click.mp3');
  setTimeout(() => press.pause(), 2000);
  for (const delay of [1000, 1600]) setTimeout(() => playSfx('/sounds/hangar/click02.mp3'), delay);
};
