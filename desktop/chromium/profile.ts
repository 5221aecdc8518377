/** Prepares the folder where the browser keeps the page's storage and its own settings. */
import { cpSync, existsSync, lstatSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { hostname } from 'node:os';
import path from 'node:path';
import { isDiskFull } from '../system/diskFull.ts';
import { notWritableError } from '../system/notWritableError.ts';
import { moveFile, retryWhileInUse } from '../system/retryWhileInUse.ts';
import { addressOpenedAtBrowserStart } from './computerFactsForBrowserStart.ts';
import type { Bounds } from './screens.ts';

/** Settings for which the browser has no command-line flag. */
const firstPreferences = {
  autofill: { profile_enabled: false, credit_card_enabled: false },
  browser: { enable_spellchecking: false, theme: { color_scheme2: 2 } },
  credentials_enable_service: false,
  // With these two settings, the player sees only the system's dialog when a file is saved.
  download: { prompt_for_download: true },
  download_bubble: { partial_view_enabled: false },
  // On Linux this chooses the theme that `writeDarkTheme` writes.
  extensions: { theme: { system_theme: 1 } },
  translate: { enabled: false },
};

/** Prepares the profile. Returns where the window was when it was last closed, or null when that is unknown. */
export const prepareProfile = (profile: string): Bounds | null => {
  const preferences = path.join(profile, 'Default', 'Preferences');
  const isNew = !existsSync(preferences);
  try {
    mkdirSync(path.dirname(preferences), { recursive: true, mode: 0o700 });
    if (isNew) writeFileSync(preferences, JSON.stringify(firstPreferences));
    // On a full disk, the browser would delete what the page has stored, such as the player's settings.
    else if (isDiskFull(profile)) throw Object.assign(new Error('DISK_FULL'), { code: 'ENOSPC' });
    if (process.platform === 'linux') writeDarkTheme(profile);
  } catch (cause) {
    throw notWritableError(profile, cause);
  }
  freeFromOldName(path.join(profile, 'SingletonLock'));
  return isNew ? null : readLastBounds(preferences);
};

/**
 * Earlier versions kept the profile in the save's folder. Takes over what the page has stored there, such as the player's
 * language, and deletes the rest, which could have come with somebody else's save.
 */
export const replaceProfileInSave = (old: string, profile: string): void => {
  // Without this file, the folder isn't a profile. It belongs to the player, and only has the same name.
  if (!existsSync(path.join(old, 'Default', 'Preferences'))) return;
  const storage = path.join('Default', 'Local Storage');
  const [from, to] = [path.join(old, storage), path.join(profile, storage)];
  // The browser would write to wherever a link leads.
  const isNoLink = (file: string) => !lstatSync(file).isSymbolicLink();
  try {
    if (existsSync(from) && !existsSync(to)) {
      mkdirSync(path.dirname(to), { recursive: true, mode: 0o700 });
      // The copy gets its name only when it is complete. If the computer loses power before that, the next start repeats it.
      retryWhileInUse(() => cpSync(from, `${to}.new`, { recursive: true, filter: isNoLink }));
      moveFile(`${to}.new`, to);
    }
    retryWhileInUse(() => rmSync(old, { recursive: true }));
  } catch (error) {
    console.warn(`[window] The old profile stays: ${error}`);
  }
};

interface Placement {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/**
 * The positions of windows in the browser's settings. The browser splits a window's name at each dot, and nests an object for
 * each part.
 */
interface Placements {
  readonly [part: string]: (Placement & Placements) | undefined;
}

interface Preferences {
  readonly browser?: { readonly app_window_placement?: Placements };
}

// The name under which the browser stores the window's position.
const { host, pathname } = new URL(addressOpenedAtBrowserStart);
const windowName = `${host}_${pathname}`;

const readLastBounds = (preferences: string): Bounds | null => {
  try {
    const { browser } = JSON.parse(readFileSync(preferences, 'utf8')) as Preferences;
    const find = (found: Placements | undefined, part: string) => found?.[part];
    const place = windowName.split('.').reduce(find, browser?.app_window_placement) as Placement | undefined;
    if (!place) return null;
    const { left, top, right, bottom } = place;
    return { left, top, width: right - left, height: bottom - top };
  } catch {
    // If the file is damaged, for example by a power failure, the window's last position is unknown.
    return null;
  }
};

const themeName = 'black';

// GTK's dark styles. Our theme extends them, so that the window is dark before its first paint.
const darkThemes = {
  'gtk-3.0': 'Adwaita/gtk-contained-dark.css',
  'gtk-4.0': 'Default/Default-dark.css',
};

const writeDarkTheme = (profile: string): void => {
  for (const [folder, base] of Object.entries(darkThemes)) {
    const file = path.join(profile, 'share', 'themes', themeName, folder, 'gtk.css');
    if (existsSync(file)) continue;
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, `@import url("resource:///org/gtk/libgtk/theme/${base}");\n.background, .view { background: #000; }\n`);
  }
};

/** Returns the environment variables that choose the dark theme. Only Linux reads them. */
export const darkThemeEnvironmentVariables = (profile: string): Readonly<Record<string, string>> => ({
  GTK_THEME: themeName,
  GTK_DATA_PREFIX: profile,
});

/**
 * Deletes the lock that a killed browser has left, if the computer has been renamed since. Otherwise the browser would ask the
 * player what to do about the lock.
 */
const freeFromOldName = (lock: string): void => {
  try {
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) rmSync(lock);
  } catch {
    // Usually `readlinkSync` fails, because there is no lock.
  }
};
