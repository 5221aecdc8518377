/** Plays a piece of music after a landing that counts, while the aircraft rolls out. */
import { combineCleanups } from '../combineCleanups.ts';
import { getMusicVolume01 } from '../sound/musicVolume.ts';
import { onEventWithinPage, sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const LANDING_TRACKS = ['LANDING', 'Skyways of Light', 'Cloudlines Departing'].map((name) => `/sounds/landing/${name}.mp3`);

const FADE_STEP_MS = 50;
const FADE_STEPS = 60;

export const createLandingMusic = () => {
  let current: HTMLAudioElement | null = null;
  let fade: ReturnType<typeof setInterval> | undefined;

  const stop = (): void => {
    clearInterval(fade);
    if (!current) return;
    current.pause();
    current = null;
    sendEventWithinPage('wl:landing-music-end');
  };

  const play = (): void => {
    const audio = new Audio(LANDING_TRACKS[Math.floor(Math.random() * LANDING_TRACKS.length)]);
    current?.pause();
    clearInterval(fade);
    current = audio;
    audio.volume = 0;
    // If the browser refuses to play, there is no music.
    audio.play().catch(() => undefined);
    sendEventWithinPage('wl:landing-music-start');
    audio.addEventListener('ended', () => current === audio && stop());
    fade = setInterval(() => {
      const target = getMusicVolume01();
      audio.volume = Math.min(target, audio.volume + target / FADE_STEPS);
      if (audio.volume >= target) clearInterval(fade);
    }, FADE_STEP_MS);
  };

  const stopListening = combineCleanups([
    onEventWithinPage('wl:settings-changed', ({ musicVolume }) => {
      if (current && typeof musicVolume === 'number') current.volume = getMusicVolume01();
    }),
    onEventWithinPage('wl:mission-completed', stop),
  ]);

  return {
    /** Plays the music at most once for each mission, and only after a landing that counts. */
    playOnce: (): void => {
      const { landingBgm, landingDetection, changeProgress, saveProgressSnapshot } = useMissionStore.getState();
      const isLanding = landingDetection.touchdownValid && !landingDetection.crashDetected;
      if (!isLanding || landingBgm.musicPlayed || landingBgm.played) return;
      changeProgress('landingBgm', { musicPlayed: true });
      void saveProgressSnapshot();
      play();
    },
    /** Stops the music when the player reports the flight, and when it no longer counts. */
    stopAfterFlight: (): void => {
      const { isCompleting, hasFailed } = useUnsavedFlightState.getState();
      if (isCompleting || hasFailed || useMissionStore.getState().landingDetection.crashDetected) stop();
    },
    end: (): void => {
      stop();
      stopListening();
    },
  };
};
