/** For tests: a page that somebody sees. Gives the function that hides it from him, and shows it again. */
import { vi } from 'vitest';

export const showPage = (bridge: object = {}): ((hidden: boolean) => void) => {
  const page = Object.assign(new EventTarget(), { hidden: false, hasFocus: () => true });
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', Object.assign(new EventTarget(), bridge));
  return (hidden) => {
    page.hidden = hidden;
    page.dispatchEvent(new Event('visibilitychange'));
  };
};
