/** Plays the sound of aircraft that pass the player's airport now and then. */
import { useEffect, useRef } from 'react';
import type { AirportType } from '../../rules/records/airports.ts';
import type { AppTab } from '../state/tabsAndSubScreens.ts';
import { openSoundDevice } from './soundDevice.ts';
import { getSfxVolume01, trackSoundVolume } from './soundEffects.ts';

const AIRPLANE_SFX_VOLUME_RATIO = 0.7;

const AIRPLANE_SFX: Readonly<Record<string, readonly AirportType[]>> = {
  'large_airport_landing_aircraft.mp3': ['large_airport'],
  'medium_large_aircraft-take-off-and-passing-above.mp3': ['medium_airport', 'large_airport'],
  'medium_large_airplane-overhead.mp3': ['medium_airport', 'large_airport'],
  'small_airport_cirrus-sr22-flyby.mp3': ['small_airport'],
  'small_medium_far-away-airplane-ambiance-at-track-r-to-l.mp3': ['small_airport', 'medium_airport'],
};

const shortestPauseMs = 30_000;
const longestPauseMs = 90_000;
/** The highest audible frequency in Hz. In a room, the walls muffle the sound of the aircraft. */
const cutoff = { indoor: 800, outdoor: 20_000 };
const cutoffOn = (tab: AppTab): number => (tab === 'main' || tab === 'map' ? cutoff.outdoor : cutoff.indoor);

interface AirportAmbience {
  changeTab(tab: AppTab): void;
  stop(): void;
}

/** Calls `call` as soon as the volume of sound effects is above 0. Returns the function that ends the wait. */
const whenHeard = (call: () => void): (() => void) => {
  const binding = trackSoundVolume((volume) => {
    if (volume === 0) return;
    binding.dispose();
    call();
  });
  return binding.dispose;
};

/** Plays clips of aircraft with pauses between them, until one can't be played. */
const startAirportAmbience = (airportType: string, firstTab: AppTab): AirportAmbience => {
  const clips = Object.keys(AIRPLANE_SFX).filter((name) => AIRPLANE_SFX[name]?.some((type) => type === airportType));
  let tab = firstTab;
  let last: string | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let endClip = (): void => undefined;
  let filter: BiquadFilterNode | undefined;

  const playLater = (): void => {
    timer = setTimeout(playClip, shortestPauseMs + Math.random() * (longestPauseMs - shortestPauseMs));
  };
  const playClip = (): void => {
    // A silent clip would cost the browser as much work as an audible one.
    if (getSfxVolume01() === 0) {
      endClip = whenHeard(playLater);
      return;
    }
    const others = clips.length > 1 ? clips.filter((name) => name !== last) : clips;
    last = others[Math.floor(Math.random() * others.length)];
    if (!last) return;
    const audio = new Audio(`/sounds/environ/airplane/${last}`);
    const binding = trackSoundVolume((volume) => {
      audio.volume = AIRPLANE_SFX_VOLUME_RATIO * volume;
    });
    const { device, awake, close } = openSoundDevice();
    const source = device.createMediaElementSource(audio);
    const lowPass = device.createBiquadFilter();
    lowPass.type = 'lowpass';
    lowPass.frequency.value = cutoffOn(tab);
    source.connect(lowPass).connect(device.destination);
    filter = lowPass;
    let isOver = false;
    const end = () => {
      if (isOver) return;
      isOver = true;
      binding.dispose();
      source.disconnect();
      lowPass.disconnect();
      audio.pause();
      close();
    };
    endClip = end;
    audio.addEventListener('error', end);
    audio.addEventListener('ended', () => {
      if (isOver) return;
      end();
      playLater();
    });
    awake.catch(end);
    audio.play().catch(end);
  };
  playClip();

  return {
    changeTab: (next) => {
      tab = next;
      if (filter) filter.frequency.value = cutoffOn(tab);
    },
    stop: () => {
      clearTimeout(timer);
      endClip();
    },
  };
};

/** `airportType` is null while nothing should be heard: before the company is loaded, and during a mission. */
export const useAirportAmbience = (airportType: string | null, tab: AppTab): void => {
  const ambience = useRef<AirportAmbience>(null);
  const shown = useRef(tab);
  useEffect(() => {
    shown.current = tab;
    ambience.current?.changeTab(tab);
  }, [tab]);
  useEffect(() => {
    if (!airportType) return;
    const started = startAirportAmbience(airportType, shown.current);
    ambience.current = started;
    return () => {
      ambience.current = null;
      started.stop();
    };
  }, [airportType]);
};
