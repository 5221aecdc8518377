/** Controls the overlay in `index.html` that the player sees while the interface loads. */
import { fill } from '../../../rules/fill.ts';
import { t } from '../../texts/textsForStartupOnly.ts';

type StatusKey = Parameters<typeof t>[0];

interface StartupOverlay {
  readonly show: () => void;
  readonly hide: () => void;
  readonly describe: (status: StatusKey, canRetry: boolean) => void;
  readonly drawPercent: (percent: number) => void;
  readonly fade: (opacity: number) => void;
  readonly remove: () => void;
}

export const findStartupOverlay = (page: Document, retry: () => void): StartupOverlay => {
  const find = (selector: string): HTMLElement => {
    const element = page.querySelector<HTMLElement>(selector);
    if (!element) throw new Error(`STARTUP_MARKUP_MISSING ${selector}`);
    return element;
  };
  const overlay = find('#wl-startup');
  const root = find('#root');
  const [label, value, track, bar, status, button] = ['label', 'value', 'track', 'fill', 'status', 'retry'].map((name) =>
    find(`[data-startup-${name}]`),
  ) as [HTMLElement, HTMLElement, HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  const progressText = t('startup_progress');
  let lastDrawn = -1;
  label.textContent = t('startup_loading');
  button.textContent = t('auth_gate_retry');
  button.addEventListener('click', retry);

  return {
    show: () => {
      page.documentElement.dataset.wlStartup = 'show';
      overlay.hidden = false;
      overlay.style.opacity = '1';
      root.inert = true;
      root.setAttribute('aria-busy', 'true');
    },
    hide: () => {
      overlay.hidden = true;
    },
    describe: (key, canRetry) => {
      status.textContent = t(key);
      button.hidden = !canRetry;
      if (canRetry) button.focus();
    },
    drawPercent: (percent) => {
      if (percent === lastDrawn) return;
      lastDrawn = percent;
      value.textContent = String(percent);
      bar.style.width = `${percent}%`;
      track.setAttribute('aria-valuenow', String(percent));
      track.setAttribute('aria-label', fill(progressText, { percent }));
    },
    fade: (opacity) => {
      overlay.style.opacity = String(opacity);
    },
    remove: () => {
      overlay.remove();
      page.querySelector('#wl-startup-style')?.remove();
      root.inert = false;
      root.removeAttribute('aria-busy');
    },
  };
};
