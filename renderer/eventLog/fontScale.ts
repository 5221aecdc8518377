/** Remembers the text size that the player has chosen for the event log on this computer. */
const EVENT_LOG_FONT_SCALE_STORAGE_KEY = 'wl_eventlog_font_scale';

export const EVENT_LOG_FONT_SCALE_CLASS = {
  '-1': 'log-smallest',
  '0': 'log-extra-small',
  '1': 'log-small',
  '2': 'log-medium',
  '3': 'log-large',
} as const;

export type EventLogFontScale = -1 | 0 | 1 | 2 | 3;

export const fontScales: readonly EventLogFontScale[] = [-1, 0, 1, 2, 3];

export const loadEventLogFontScale = (): EventLogFontScale => {
  try {
    const stored = Number(localStorage.getItem(EVENT_LOG_FONT_SCALE_STORAGE_KEY));
    return fontScales.find((scale) => scale === stored) ?? 0;
  } catch {
    // If the browser's storage can't be read, the text has its usual size.
    return 0;
  }
};

export const saveEventLogFontScale = (scale: EventLogFontScale): void => {
  try {
    localStorage.setItem(EVENT_LOG_FONT_SCALE_STORAGE_KEY, String(scale));
  } catch {
    // If the size can't be stored, it lasts until the player leaves the screen.
  }
};
