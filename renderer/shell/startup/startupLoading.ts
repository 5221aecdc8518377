/** Loads the interface behind the start-up overlay, which shows the progress and then fades out. */
import { afterPaint, isWindowVisible, onWindowVisibilityOrFocusChange } from '../../attention.ts';
import { getLang } from '../../texts/language.ts';
import { wantsLessMotion } from '../../widgets/lessMotion.ts';
import { waitForStartupImages } from './startupImages.ts';
import { findStartupOverlay } from './startupOverlay.ts';

interface RendererModule {
  /** Returns the function that removes the interface again. */
  readonly mountRenderer: (onReady: () => void, onError: (error: unknown) => void) => () => void;
}

interface StartupOptions {
  readonly showLoading: boolean;
  readonly onPrepared: () => void;
  readonly loadRenderer: () => Promise<RendererModule>;
  readonly loadAirports: (signal: AbortSignal) => Promise<void>;
  readonly reload: () => void;
  readonly onAirportError: (error: unknown) => void;
}

type Step = 'resources' | 'airports' | 'screen';
type Phase = 'loading' | 'revealing' | 'released' | 'failed' | 'disposed';

const deadlineMs = 15_000;
const easeMs = 180;
const fadeMs = 160;

export const startStartupLoading = (page: Document, options: StartupOptions): { readonly dispose: () => void } => {
  const overlay = findStartupOverlay(page, options.reload);
  const reducesMotion = wantsLessMotion();
  const loads = new AbortController();
  const done = new Set<Step>();
  let phase: Phase = 'loading';
  let isShown = options.showLoading;
  let imageProgress = 0;
  let [shown, target, from, startedAt, frame] = [0, 0, 0, 0, 0];
  let airportDeadline = 0;
  let screenDeadline = 0;
  let unmount: (() => void) | undefined;

  const isOver = () => phase === 'failed' || phase === 'disposed';
  const stop = () => {
    cancelAnimationFrame(frame);
    clearTimeout(airportDeadline);
    clearTimeout(screenDeadline);
    loads.abort();
  };

  const draw = (percent: number): void => {
    shown = Math.min(target, Math.max(shown, percent));
    overlay.drawPercent(Math.floor(shown));
    if (shown === 100) overlay.describe('startup_ready', false);
  };
  const ease = (time: number): void => {
    frame = 0;
    const share = Math.min(1, Math.max(0, (time - startedAt) / easeMs));
    draw(from + (target - from) * (1 - (1 - share) ** 3));
    if (share < 1) frame = requestAnimationFrame(ease);
    else if (done.size === 3) reveal();
  };
  const render = (): void => {
    if (!isShown || phase !== 'loading') return;
    const waitsFor = (['resources', 'airports'] as const).find((step) => !done.has(step)) ?? 'screen';
    overlay.describe(`startup_${waitsFor}`, false);
    const units = done.size + (done.has('screen') ? 0 : imageProgress);
    const next = done.size === 3 ? 100 : Math.min(99, Math.floor((units * 100) / 3));
    if (next <= target) return;
    [target, from, startedAt] = [next, shown, performance.now()];
    if (!reducesMotion) {
      frame ||= requestAnimationFrame(ease);
      return;
    }
    draw(target);
    if (done.size === 3) reveal();
  };

  const prepared = (): void => {
    phase = 'released';
    clearTimeout(screenDeadline);
    try {
      options.onPrepared();
    } catch {
      // If `onPrepared` fails, the only effect is that the overlay appears again when the page is reloaded.
    }
    overlay.remove();
  };
  const reveal = (): void => {
    phase = 'revealing';
    let start: number | undefined;
    const fade = (time: number): void => {
      const share = start === undefined ? 0 : reducesMotion ? 1 : Math.min(1, (time - start) / fadeMs);
      start ??= time;
      overlay.fade(1 - share);
      if (share === 1) prepared();
      else frame = requestAnimationFrame(fade);
    };
    frame = requestAnimationFrame(fade);
  };

  const complete = (step: Step): void => {
    if (phase !== 'loading' || done.has(step)) return;
    done.add(step);
    render();
  };
  const fail = (error: unknown): void => {
    if (isOver() || phase === 'released') return;
    console.error('[Startup] Renderer failed:', error);
    phase = 'failed';
    isShown = true;
    stop();
    overlay.show();
    overlay.describe('startup_failed', true);
  };

  const screenReady = async (): Promise<void> => {
    if (phase !== 'loading') return;
    if (!isShown) return prepared();
    const limitWait = (): void => {
      if (isWindowVisible()) {
        screenDeadline ||= window.setTimeout(() => fail(new Error('STARTUP_IMAGE_TIMEOUT')), deadlineMs);
        return;
      }
      // In a window that has been hidden since its start, the browser doesn't prepare any pictures.
      clearTimeout(screenDeadline);
      screenDeadline = 0;
    };
    const unfollow = onWindowVisibilityOrFocusChange(limitWait);
    limitWait();
    const root = page.querySelector<HTMLElement>('#root') ?? page.body;
    try {
      await waitForStartupImages(root, loads.signal, (ready, total) => {
        if (total > 0) imageProgress = Math.max(imageProgress, ready / total);
        render();
      });
      complete('screen');
    } catch (error) {
      fail(error);
    }
    unfollow();
    clearTimeout(screenDeadline);
  };

  const loadAirports = async (): Promise<void> => {
    const airports = new AbortController();
    airportDeadline = window.setTimeout(() => {
      airports.abort();
      if (!isOver()) options.onAirportError(new Error('AIRPORT_STARTUP_TIMEOUT'));
      complete('airports');
    }, deadlineMs);
    try {
      await options.loadAirports(AbortSignal.any([airports.signal, loads.signal]));
    } catch (error) {
      // If the list of airports can't be loaded, the game starts without it.
      if (!isOver() && !airports.signal.aborted) options.onAirportError(error);
    }
    clearTimeout(airportDeadline);
    complete('airports');
  };
  const loadRenderer = async (): Promise<void> => {
    try {
      const renderer = await options.loadRenderer();
      if (isOver()) return;
      complete('resources');
      unmount = renderer.mountRenderer(screenReady, fail);
    } catch (error) {
      fail(error);
    }
  };

  const dispose = (): void => {
    if (phase === 'disposed') return;
    phase = 'disposed';
    stop();
    window.removeEventListener('pagehide', dispose);
    try {
      unmount?.();
    } finally {
      overlay.remove();
    }
  };

  page.documentElement.lang = getLang();
  if (isShown) overlay.show();
  else overlay.hide();
  window.addEventListener('pagehide', dispose);
  render();
  const load = () => {
    if (phase !== 'loading') return;
    void loadAirports();
    void loadRenderer();
  };
  // The overlay is painted first, because loading the interface keeps the page busy.
  afterPaint(load);
  return { dispose };
};
