/** Plays a short tick for every button that is pressed. The sound is computed, and needs no file. */
import { openSoundDevice } from './soundDevice.ts';
import { trackSoundVolume } from './soundEffects.ts';

const seconds = 0.03;
const loudest = 0.6;
const quietest = 0.001;

// The sounds that are still playing. Without this reference, the browser could remove a sound from memory before it ends.
const inFlight = new Set<AudioBufferSourceNode>();

const makeNoise = (audio: AudioContext): AudioBuffer => {
  const buffer = audio.createBuffer(1, Math.ceil(seconds * audio.sampleRate), audio.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let index = 0; index < samples.length; index += 1) {
    samples[index] = (Math.random() * 2 - 1) * (1 - index / samples.length) * 0.4;
  }
  return buffer;
};

const playClickSound = (): void => {
  const { device: audio, awake, close } = openSoundDevice();
  const source = audio.createBufferSource();
  source.buffer = makeNoise(audio);
  const band = audio.createBiquadFilter();
  band.type = 'bandpass';
  band.frequency.value = 3000;
  band.Q.value = 0.8;
  const gain = audio.createGain();
  source.connect(band).connect(gain).connect(audio.destination);

  const startedAt = audio.currentTime;
  const binding = trackSoundVolume((volume) => {
    const elapsed = Math.min(seconds, Math.max(0, audio.currentTime - startedAt));
    gain.gain.cancelScheduledValues(audio.currentTime);
    gain.gain.setValueAtTime(loudest * (quietest / loudest) ** (elapsed / seconds) * volume, audio.currentTime);
    if (volume > 0 && elapsed < seconds) gain.gain.exponentialRampToValueAtTime(quietest * volume, startedAt + seconds);
  });
  const release = () => {
    inFlight.delete(source);
    binding.dispose();
    for (const node of [source, band, gain]) node.disconnect();
    source.buffer = null;
    close();
  };
  source.addEventListener('ended', release);
  inFlight.add(source);
  source.start();
  source.stop(startedAt + seconds);
  awake.catch(release);
};

/**
 * Returns the clicked button. Returns null when the button is disabled, or is in a part of the page that plays sounds of its own.
 */
const findPressedButton = (target: EventTarget | null): Element | null => {
  const button = target instanceof Element ? target.closest('button') : null;
  return button?.disabled || button?.closest('[data-no-click-sound]') ? null : button;
};

/** Plays a tick for each pressed button. This listens in the capture phase, because other listeners might remove the button. */
export const playClickSounds = (): (() => void) => {
  const listen = ({ target }: MouseEvent) => {
    if (findPressedButton(target)) playClickSound();
  };
  document.addEventListener('click', listen, true);
  return () => document.removeEventListener('click', listen, true);
};
