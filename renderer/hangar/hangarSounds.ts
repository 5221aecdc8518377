/** Plays the sounds of the hangar, and those of work while an aircraft is in maintenance. */
import { useEffect } from 'react';
import { playSfx, trackSoundVolume } from '../sound/soundEffects.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { useMaintenanceStore } from './aircraftMaintenanceSessions.ts';

/** These sounds play at this share of the player's volume, so that they stay in the background. */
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
  // The browser refuses to play sounds until the player has clicked or pressed a key.
  const play = () => void audio.play().catch(() => undefined);
  return { audio, play, stop, untilStop: { signal: leaving.signal } };
};

/**
 * Plays the background sound from a random position, so that no two visits sound the same. Returns the function that stops it.
 */
export const startAmbience = (): (() => void) => {
  const { audio, play, stop, untilStop } = playQuietly(ambience);
  audio.loop = true;
  audio.addEventListener(
    'loadedmetadata',
    () => {
      if (Number.isFinite(audio.duration)) audio.currentTime = Math.random() * audio.duration;
      play();
    },
    // Keeps the sound from starting when the player has left before it was loaded.
    { once: true, ...untilStop },
  );
  return stop;
};

/** Plays the sound of work once. Returns the function that ends it. */
const startWork = (): (() => void) => {
  const { play, stop } = playQuietly(work[Math.random() < 0.5 ? 0 : 1]);
  play();
  return stop;
};

export const useHangarSounds = (): void => {
  const isWorking = useMaintenanceStore(({ maintenanceSessions }) =>
    Object.values(maintenanceSessions).some(({ startMs, totalMs }) => getUtcNow() < startMs + totalMs),
  );
  useEffect(startAmbience, []);
  useEffect(() => (isWorking ? startWork() : undefined), [isWorking]);
};

/** Plays the sounds of tools being laid out. */
export const playMaintenanceStart = (): void => {
  const press = playSfx('/sounds/hangar/click.mp3');
  setTimeout(() => press.pause(), 2000);
  for (const delay of [1000, 1600]) setTimeout(() => playSfx('/sounds/hangar/click02.mp3'), delay);
};
