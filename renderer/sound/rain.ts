/** Plays the sound of rain, as heard outdoors or through a roof. */
import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import type { AppTab } from '../state/tabsAndSubScreens.ts';
import { useWeatherScene, type WeatherAtPlayerAndHub } from '../weather/weatherScene.ts';
import { trackSoundVolume } from './soundEffects.ts';

type RainMode = 'indoor' | 'outdoor';
/** The airport whose weather is heard in the hangar: the hub, or the one where the player is. */
type HangarRainSource = keyof WeatherAtPlayerAndHub;

const files: Readonly<Record<RainMode, string>> = {
  indoor: '/sounds/environ/rain_indoor.mp3',
  outdoor: '/sounds/environ/rain_outside.mp3',
};
const stepMs = 50;
const fadeInSteps = 60;

const startRain = (mode: RainMode): (() => void) => {
  const audio = new Audio(files[mode]);
  let level = 0;
  audio.loop = true;
  const binding = trackSoundVolume((volume) => {
    audio.volume = level * volume;
    // A silent sound would cost the browser as much work as an audible one.
    if (volume === 0) audio.pause();
    else if (audio.paused) audio.play().catch(() => undefined);
  });
  let steps = 0;
  const timer = setInterval(() => {
    steps += 1;
    level = steps / fadeInSteps;
    binding.refresh();
    if (steps === fadeInSteps) clearInterval(timer);
  }, stepMs);
  return () => {
    clearInterval(timer);
    binding.dispose();
    audio.pause();
  };
};

const useRainAudio = (isRaining: boolean, mode: RainMode): void => {
  useEffect(() => (isRaining ? startRain(mode) : undefined), [isRaining, mode]);
};

/**
 * Returns which airport's rain is heard on a tab, and whether from indoors or outdoors. Returns null for a tab on which no rain
 * is heard.
 */
const chooseRainScene = (
  tab: AppTab,
  hangarSource: HangarRainSource,
  isAtHub: boolean,
): readonly [scene: keyof WeatherAtPlayerAndHub, mode: RainMode] | null => {
  switch (tab) {
    case 'main':
      return ['current', 'outdoor'];
    case 'myinfo':
    case 'company':
    case 'staff':
      return ['hub', 'indoor'];
    case 'hangar':
      return [hangarSource, 'indoor'];
    case 'mission':
      return [isAtHub ? 'hub' : 'current', 'indoor'];
    case 'shop':
      return ['current', 'indoor'];
    default:
      return null;
  }
};

interface Props {
  readonly displayTab: AppTab;
  readonly isMissionActive: boolean;
  readonly hangarSource: HangarRainSource;
}

export const RainAmbience = ({ displayTab, isMissionActive, hangarSource }: Props) => {
  const scenes = useWeatherScene();
  const isAtHub = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao === hubIcaos[0]);
  const [scene, mode] = (isMissionActive ? null : chooseRainScene(displayTab, hangarSource, isAtHub)) ?? [
    null,
    'indoor' as const,
  ];
  useRainAudio(scene !== null && scenes[scene].isRaining, mode);
  return null;
};
