/**
 * Replaces `document` and `window` for tests, as if the page were visible. Returns a function that hides the page, or shows it
 * again.
 */
import { vi } from 'vitest';

export const stubVisiblePage = (bridge: object = {}): ((hidden: boolean) => void) => {
  const page = Object.assign(new EventTarget(), { hidden: false, hasFocus: () => true });
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', Object.assign(new EventTarget(), bridge));
  return (hidden) => {
    page.hidden = hidden;
    page.dispatchEvent(new Event('visibilitychange'));
  };
};
