/** Shares one audio device among all sounds that the page mixes itself. The device is suspended while no sound plays. */

/** How long the device stays awake after a sound. If it had to wake up for each click, it would play the clicks late. */
const sleepAfterMs = 10_000;

let device: AudioContext | undefined;
let openSounds = 0;
let bedtime: ReturnType<typeof setTimeout> | undefined;

interface OpenSound {
  readonly device: AudioContext;
  /** Resolves when the device is ready. Rejects when the computer can't play sounds. */
  readonly awake: Promise<void>;
  /** To be called when the sound has ended. */
  readonly close: () => void;
}

export const openSoundDevice = (): OpenSound => {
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
