/** Sounds that the page mixes itself share one device. In silence it sleeps: awake it works as hard as for a sound. */

/** Clicks follow each other, and a device that wakes up is late. */
const sleepAfterMs = 10_000;

let device: AudioContext | undefined;
let openSounds = 0;
let bedtime: ReturnType<typeof setTimeout> | undefined;

interface OpenSound {
  readonly device: AudioContext;
  /** Rejects where nothing can be heard. */
  readonly awake: Promise<void>;
  /** To be called when it has sounded. */
  readonly close: () => void;
}

export const openSound = (): OpenSound => {
  device ??= new AudioContext();
  const opened = device;
  openSounds += 1;
  clearTimeout(bedtime);
  let isOpen = true;
  return {
    device: opened,
    awake: opened.resume(),
    close: () => {
      if (!isOpen) return;
      isOpen = false;
      openSounds -= 1;
      if (openSounds === 0) bedtime = setTimeout(() => void opened.suspend(), sleepAfterMs);
    },
  };
};
