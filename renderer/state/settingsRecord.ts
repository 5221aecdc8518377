/** Stores the player's settings for this installation. They are the same for every game and account. */
import { type Language, languages } from '../../rules/records/columnTypes.ts';
import { number, oneOf, parseAndCheckJson, shapeWithFields, trueOrFalse, withDefault } from '../../rules/valueShapes.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';

const themes = ['dusk', 'cerulean', 'olive'] as const;
export type Theme = (typeof themes)[number];

export interface Settings {
  readonly windowSize: '1366x768' | '1600x900' | '1920x1080';
  /** Both volumes in percent. */
  readonly musicVolume: number;
  readonly sfxVolume: number;
  readonly language: Language;
  /** Whether music is played only at a touchdown. */
  readonly landingOnly: boolean;
  readonly muteBgmDuringFlight: boolean;
  readonly theme: Theme;
}

export const DEFAULT_SETTINGS: Settings = {
  windowSize: '1366x768',
  musicVolume: 30,
  sfxVolume: 30,
  language: 'ko',
  landingOnly: false,
  muteBgmDuringFlight: true,
  theme: 'dusk',
};

const key = 'wl_settings';

const settings = shapeWithFields<Settings>({
  windowSize: withDefault(oneOf('1366x768', '1600x900', '1920x1080'), DEFAULT_SETTINGS.windowSize),
  musicVolume: withDefault(number, DEFAULT_SETTINGS.musicVolume),
  sfxVolume: withDefault(number, DEFAULT_SETTINGS.sfxVolume),
  language: withDefault(oneOf(...languages), DEFAULT_SETTINGS.language),
  landingOnly: withDefault(trueOrFalse, DEFAULT_SETTINGS.landingOnly),
  muteBgmDuringFlight: withDefault(trueOrFalse, DEFAULT_SETTINGS.muteBgmDuringFlight),
  theme: withDefault(oneOf(...themes), DEFAULT_SETTINGS.theme),
});

/** Reads the stored settings. Fields that this version doesn't know are kept for the version that wrote them. */
export const loadSettings = (): Settings => {
  try {
    return parseAndCheckJson(localStorage.getItem(key), settings) ?? { ...DEFAULT_SETTINGS };
  } catch {
    // Without `localStorage` the default settings are used.
    return { ...DEFAULT_SETTINGS };
  }
};

/** Stores and announces the changes. Returns all settings, including the changed ones. */
export const changeSettings = (current: Settings, changes: Partial<Settings>): Settings => {
  const settings = { ...current, ...changes };
  localStorage.setItem(key, JSON.stringify(settings));
  sendEventWithinPage('wl:settings-changed', changes);
  return settings;
};
