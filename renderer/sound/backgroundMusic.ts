/** Plays the music of the running game, with all pieces in random order. It pauses for flights, landings and films. */
import { loadSettings } from '../state/settingsRecord.ts';
import { getMusicVolume01 } from './musicVolume.ts';
import { playSfx } from './soundEffects.ts';

export const BGM_TRACKS = [
  'Moonlight in a Cup',
  'Paper Dial Afternoon',
  'Rua do Café',
  'Velvet Lobby Glow',
  'BGM_03_Moonlit Whispers (1)',
  'BGM_02_Moonlit Café',
  'BGM_01_Moonlight Whispers',
  'Moonlit Latte',
  'Moonlit Whispers',
].map((name) => `/sounds/bgm/${name}.mp3`);

const shuffleArray = <Item>(items: readonly Item[]): Item[] => {
  const left = [...items];
  return items.flatMap(() => left.splice(Math.floor(Math.random() * left.length), 1));
};

type Track = Pick<HTMLAudioElement, 'pause' | 'paused' | 'play'>;

/** Plays a piece. If the browser refuses that, there is silence. */
const start = (track: Track): void => void track.play().catch(() => undefined);

/** Pauses a piece, and later continues it at the same point. */
const createBgmSuspendController = (getTrack: () => Track | null) => {
  let suspended = false;
  return {
    get suspended() {
      return suspended;
    },
    suspend: (): void => {
      const track = suspended ? null : getTrack();
      if (!track || track.paused) return;
      suspended = true;
      track.pause();
    },
    resume: (): void => {
      if (!suspended) return;
      suspended = false;
      const track = getTrack();
      if (track?.paused) start(track);
    },
  };
};

const fadeSteps = 40;

/** Whether the music was faded out before a landing, and hasn't continued since. */
const isFadedOut = ({ paused, volume }: HTMLAudioElement): boolean => paused && volume === 0 && getMusicVolume01() > 0;

interface GameForMusic {
  /** Whether the player has left the title screen for the game. */
  readonly isEntered: () => boolean;
  /** Whether the player has a mission that isn't completed. */
  readonly hasMission: () => boolean;
}

export const createBackgroundMusic = ({ isEntered, hasMission }: GameForMusic) => {
  let current: HTMLAudioElement | null = null;
  let queue: string[] = [];
  let fadeTimer: ReturnType<typeof setInterval> | undefined;
  /** The current playlist. When a piece of an earlier playlist ends, it must not start another piece. */
  let shuffle = { isLive: false, failures: 0 };
  /** The reasons for which the music has to wait. */
  const holds = { film: false, approach: false, landing: false, mission: false };

  const mayPlay = (): boolean => isEntered() && !Object.values(holds).includes(true) && !loadSettings().landingOnly;
  const stopFade = (): void => clearInterval(fadeTimer);

  const playNext = (own: typeof shuffle): void => {
    if (!own.isLive || !mayPlay() || getMusicVolume01() <= 0) return;
    if (queue.length === 0) queue = shuffleArray(BGM_TRACKS);
    const track = new Audio(queue.shift());
    track.volume = getMusicVolume01();
    current = track;
    const goOn = (failures: number) => (): void => {
      if (current === track) current = null;
      own.failures = failures;
      // If all pieces have failed in a row, the music stops until an event in the game, such as the end of a mission, starts it
      // again.
      if (failures < BGM_TRACKS.length) playNext(own);
    };
    track.addEventListener('ended', goOn(0));
    track.addEventListener('error', goOn(own.failures + 1));
    start(track);
  };
  const startBgmShuffle = (): void => {
    shuffle.isLive = false;
    shuffle = { isLive: true, failures: 0 };
    queue = shuffleArray(BGM_TRACKS);
    playNext(shuffle);
  };
  const stopAllBgm = (): void => {
    shuffle.isLive = false;
    stopFade();
    current?.pause();
    current = null;
  };
  const restart = (): void => {
    stopAllBgm();
    if (mayPlay()) startBgmShuffle();
  };

  /** Changes the volume step by step, and pauses the piece at the end. So this function can only fade out, not in. */
  const fadeBgmTo = (target: number, duration = 3000, done = (): void => undefined): void => {
    stopFade();
    const track = current;
    if (!track) return;
    const end = () => {
      stopFade();
      track.volume = target;
      track.pause();
      done();
    };
    const from = track.volume;
    let step = 0;
    if (Math.abs(from - target) < 0.005) end();
    else
      fadeTimer = setInterval(() => {
        step += 1;
        if (current !== track) stopFade();
        else if (step === fadeSteps) end();
        else track.volume = from + ((target - from) * step) / fadeSteps;
      }, duration / fadeSteps);
  };

  const applyBgmVolume = (volume = getMusicVolume01()): void => {
    if (volume <= 0) {
      stopFade();
      if (!current) return;
      current.volume = 0;
      current.pause();
    } else if (mayPlay() && (!current || current.ended)) {
      restart();
    } else if (mayPlay() && current) {
      stopFade();
      current.volume = volume;
      if (current.paused) start(current);
    }
  };

  const film = createBgmSuspendController(() => {
    const { approach, landing, mission } = holds;
    const isHeld = approach || landing || mission || loadSettings().landingOnly;
    return isHeld || getMusicVolume01() <= 0 ? null : current;
  });

  /**
   * Stops or restarts the music, depending on what the player is doing. To be called whenever the player enters or leaves the
   * game, and whenever a mission begins, ends or changes its phase.
   */
  const followGame = (): void => {
    const isFlying = hasMission();
    if (!isEntered() || !isFlying) holds.approach = false;
    holds.mission = isFlying && loadSettings().muteBgmDuringFlight;
    if (!isEntered() || holds.mission || loadSettings().landingOnly) stopAllBgm();
    else if (mayPlay() && (!current || isFadedOut(current))) restart();
  };

  const listening = new AbortController();
  const on = <Name extends keyof WindowEventMap>(name: Name, react: (event: WindowEventMap[Name]) => void): void =>
    window.addEventListener(name, react, { signal: listening.signal });
  on('wl:approaching-landing', () => {
    if (holds.approach) return;
    holds.approach = true;
    const isAudible = current !== null && !current.paused && current.volume > 0;
    fadeBgmTo(0, 5000, () => {
      if (isAudible) playSfx('/sounds/TOD/TOD_sound.mp3');
    });
  });
  on('wl:landing-music-start', () => {
    holds.landing = true;
    fadeBgmTo(0, 800);
  });
  on('wl:landing-music-end', () => {
    holds.landing = false;
    if (!hasMission() && mayPlay()) restart();
  });
  on('wl:mission-accepted', () => {
    holds.approach = false;
    holds.mission = loadSettings().muteBgmDuringFlight;
    if (holds.mission) stopAllBgm();
  });
  on('wl:mission-completed', () => {
    holds.approach = false;
    holds.mission = false;
    if (mayPlay()) restart();
  });
  on('wl:bgm-suspend', () => {
    holds.film = true;
    film.suspend();
  });
  on('wl:bgm-resume', () => {
    if (!holds.film) return;
    holds.film = false;
    const isStale = film.suspended || !current || current.volume === 0;
    film.resume();
    if (isStale) applyBgmVolume();
  });
  on('wl:settings-changed', ({ detail }) => {
    const { landingOnly, muteBgmDuringFlight, musicVolume } = detail;
    if (typeof landingOnly === 'boolean' || typeof muteBgmDuringFlight === 'boolean') {
      holds.mission = loadSettings().muteBgmDuringFlight && hasMission();
      restart();
    }
    if (typeof musicVolume === 'number') applyBgmVolume(musicVolume / 100);
  });

  return {
    followGame,
    stopAllBgm,
    dispose: (): void => {
      listening.abort();
      stopAllBgm();
    },
  };
};
