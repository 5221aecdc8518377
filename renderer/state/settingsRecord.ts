/** Stores the player's settings for this installation. They are the same for every game and account. */
import { languages } from '../../rules/records/columnTypes.ts';
import {
  number,
  oneOf,
  parseAndCheckJson,
  type ShapeValue,
  shapeWithFields,
  trueOrFalse,
  withDefault,
} from '../../rules/valueShapes.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';

/** The values that each setting can have, and the one that it has until the player changes it. */
const shapes = {
  windowSize: withDefault(oneOf('1366x768', '1600x900', '1920x1080'), '1366x768'),
  /** Both volumes in percent. */
  musicVolume: withDefault(number, 30),
  sfxVolume: withDefault(number, 30),
  language: withDefault(oneOf(...languages), 'ko'),
  /** Whether music is played only at a touchdown. */
  landingOnly: withDefault(trueOrFalse, false),
  muteBgmDuringFlight: withDefault(trueOrFalse, true),
  theme: withDefault(oneOf('dusk', 'cerulean', 'olive'), 'dusk'),
};

export type Settings = { readonly [Name in keyof typeof shapes]: ShapeValue<(typeof shapes)[Name]> };
export type Theme = Settings['theme'];

const settings = shapeWithFields<Settings>(shapes);

// The cast is safe, because each missing field gets its default value.
export const DEFAULT_SETTINGS = settings({}) as Settings;

const key = 'wl_settings';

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
