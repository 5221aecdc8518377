/** The folder in which the browser keeps the page's storage, and what it is told there before it starts. */
import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { hostname } from 'node:os';
import path from 'node:path';
import { isDiskFull } from '../system/diskFull.ts';
import { notWritable } from '../system/notWritable.ts';
import { firstAddress } from './machine.ts';
import type { Bounds } from './screens.ts';

/** These have no flag. */
const firstPreferences = {
  autofill: { profile_enabled: false, credit_card_enabled: false },
  browser: { enable_spellchecking: false, theme: { color_scheme2: 2 } },
  credentials_enable_service: false,
  // A file is saved through the system's dialog, and nothing more is seen of it.
  download: { prompt_for_download: true },
  download_bubble: { partial_view_enabled: false },
  // On Linux: the one below.
  extensions: { theme: { system_theme: 1 } },
  translate: { enabled: false },
};

/** Gives the place where the window was closed, or null when the profile is new. */
export const prepareProfile = (profile: string): Bounds | null => {
  const preferences = path.join(profile, 'Default', 'Preferences');
  const isNew = !existsSync(preferences);
  try {
    mkdirSync(path.dirname(preferences), { recursive: true, mode: 0o700 });
    if (isNew) writeFileSync(preferences, JSON.stringify(firstPreferences));
    // Without room, the browser would throw away what the page has stored, such as the player's settings.
    else if (isDiskFull(profile)) throw Object.assign(new Error('DISK_FULL'), { code: 'ENOSPC' });
    if (process.platform === 'linux') writeDarkTheme(profile);
  } catch (cause) {
    throw notWritable(profile, cause);
  }
  freeFromOldName(path.join(profile, 'SingletonLock'));
  return isNew ? null : readLastBounds(preferences);
};

interface Placement {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** A dot in a name leads one level down. */
interface Placements {
  readonly [part: string]: (Placement & Placements) | undefined;
}

interface Preferences {
  readonly browser?: { readonly app_window_placement?: Placements };
}

// The browser's own name for the window.
const { host, pathname } = new URL(firstAddress);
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
    // The computer died while the browser wrote them: it begins anew too.
    return null;
  }
};

const themeName = 'black';

// The window has its colour before its first paint.
const darkThemes = {
  'gtk-3.0': 'Adwaita/gtk-contained-dark.css',
  'gtk-4.0': 'Default/Default-dark.css',
};

const writeDarkTheme = (profile: string): void => {
  for (const [folder, base] of Object.entries(darkThemes)) {
    const file = path.join(profile, 'themes', themeName, folder, 'gtk.css');
    if (existsSync(file)) continue;
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, `@import url("resource:///org/gtk/libgtk/theme/${base}");\n.background, .view { background: #000; }\n`);
  }
};

/** For the browser's environment. Read on Linux only. */
export const darkTheme = (profile: string): Readonly<Record<string, string>> => ({
  GTK_THEME: themeName,
  XDG_DATA_DIRS: `${profile}:${process.env.XDG_DATA_DIRS || '/usr/local/share:/usr/share'}`,
});

/** A browser that was killed before the computer got another name would ask the player about this lock. */
const freeFromOldName = (lock: string): void => {
  try {
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) rmSync(lock);
  } catch {
    // The usual case: there is none.
  }
};
