/** Plays the film at the start of a draw: an animated picture, with its sound from a separate file. */
import { getMusicVolume01, resumeBgm, suspendBgm } from '../sound/musicVolume.ts';

export const GACHA_ANIMATION_SRC = '/videos/gacha/gacha.webp';
const GACHA_AUDIO_SRC = '/videos/gacha/gacha.ogg';
const GACHA_ANIMATION_DURATION_MS = 4834;
const CINEMATIC_IMAGE_TIMEOUT_MS = 30_000;

/** Starts the film's sound where the animation is by now, even if the sound loads late. Aborting `signal` stops the sound. */
const playSound = async (pictureStart: Promise<number>, signal: AbortSignal): Promise<void> => {
  const device = new AudioContext();
  signal.addEventListener('abort', () => void device.close());
  const response = await fetch(GACHA_AUDIO_SRC, { signal });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const sound = await device.decodeAudioData(await response.arrayBuffer());
  const startedAt = await pictureStart;
  // If the film has been stopped meanwhile, the audio device is closed already.
  if (signal.aborted) return;
  const volume = device.createGain();
  const followSettings = () => {
    volume.gain.value = getMusicVolume01();
  };
  followSettings();
  window.addEventListener('wl:settings-changed', followSettings, { signal });
  const source = device.createBufferSource();
  source.buffer = sound;
  source.connect(volume).connect(device.destination);
  // The browser might have suspended the new audio device, which would then stay silent.
  await device.resume();
  const offset = Math.max(0, performance.now() - startedAt) / 1000;
  const isOver = signal.aborted || offset >= Math.min(sound.duration, GACHA_ANIMATION_DURATION_MS / 1000);
  if (!isOver) source.start(0, offset);
};

/**
 * Plays the film while the game's music pauses. `onEnd` is called when the film is over or can't be loaded. Returns the function
 * that stops the film.
 */
export const playRecruitmentFilm = (picture: Pick<HTMLImageElement, 'decode'>, onEnd: () => void): (() => void) => {
  const stopping = new AbortController();
  const { signal } = stopping;
  const fail = (reason: string) => {
    if (signal.aborted) return;
    console.error(`[Recruitment] ${reason}: the grade is shown at once`);
    onEnd();
  };
  suspendBgm();
  let timer = setTimeout(fail, CINEMATIC_IMAGE_TIMEOUT_MS, 'The film has not loaded in time');
  const pictureStart = picture.decode().then(() => {
    clearTimeout(timer);
    if (!signal.aborted) timer = setTimeout(onEnd, GACHA_ANIMATION_DURATION_MS);
    return performance.now();
  });
  pictureStart.catch(() => fail('The film could not be loaded'));
  playSound(pictureStart, signal).catch((error: unknown) => {
    if (!signal.aborted) console.warn('[Recruitment] The film plays without its sound:', error);
  });
  return () => {
    stopping.abort();
    clearTimeout(timer);
    resumeBgm();
    // Frees the memory of the film's frames: about a hundred large pictures.
    window.appAPI.clearUnusedImageCache();
  };
};
