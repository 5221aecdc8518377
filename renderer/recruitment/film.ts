/** The film at the start of a draw: an animated picture, and its sound beside it. */
import { getMusicVolume01, resumeBgm, suspendBgm } from '../sound/musicVolume.ts';

export const GACHA_ANIMATION_SRC = '/videos/gacha/gacha.webp';
const GACHA_AUDIO_SRC = '/videos/gacha/gacha.ogg';
const GACHA_ANIMATION_DURATION_MS = 4834;
const CINEMATIC_IMAGE_TIMEOUT_MS = 30_000;

/** Ends with the signal. Enters where the picture is, or not at all when that is over. */
const playSound = async (pictureStart: Promise<number>, signal: AbortSignal): Promise<void> => {
  const device = new AudioContext();
  signal.addEventListener('abort', () => void device.close());
  const response = await fetch(GACHA_AUDIO_SRC, { signal });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const sound = await device.decodeAudioData(await response.arrayBuffer());
  const startedAt = await pictureStart;
  // Its device is closed by now.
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
  // It may start asleep.
  await device.resume();
  const offset = Math.max(0, performance.now() - startedAt) / 1000;
  const isOver = signal.aborted || offset >= Math.min(sound.duration, GACHA_ANIMATION_DURATION_MS / 1000);
  if (!isOver) source.start(0, offset);
};

/** The music waits meanwhile. Gives what ends it; `onEnd` runs at its own end only. Without its sound the film goes on. */
export const playFilm = (picture: Pick<HTMLImageElement, 'decode'>, onEnd: () => void): (() => void) => {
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
    // It holds a hundred large pictures.
    window.appAPI.clearUnusedImageCache();
  };
};
