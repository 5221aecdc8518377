/** Sets the window's position and size. All sizes are in the desktop's pixels, except `pageSize`. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Size } from '../desktop.ts';
import { chooseAllowedSize, choosePageScale, type SizeRules } from './contentSize.ts';
import { logUnlessBrowserGone } from './devtoolsProtocolClient.ts';
import { assumedTitleBarHeight, type Bounds, chooseScreen, findScreen, placeOnScreen, type Screen } from './screens.ts';
import type { Browser } from './startBrowser.ts';

interface WindowPlace {
  readonly pageSize: Size;
  readonly minimised: boolean;
  /** Sets the window's size and position. A window that was opened off the screen becomes visible once it is painted. */
  open(painted: Promise<void>): Promise<void>;
  /** To be called when the page reports a new size, or that its window was minimised or shown again. */
  viewChanged(pageSize: Size, minimised: boolean): void;
  setOuterSize(size: Size): Promise<void>;
  centre(): Promise<void>;
  restore(): Promise<void>;
}

// How long to wait until a maximised window has its normal size again. On Linux the desktop decides whether that happens.
const normalWithinMs = 3000;

// When the player's dragging pauses for this long, the window's size counts as final.
const restMs = 250;

const subtract = (size: Size, other: Size): Size => ({ width: size.width - other.width, height: size.height - other.height });

export const createWindowPlace = (browser: Browser, size: Size, rules: SizeRules): WindowPlace => {
  const { devtools, page, targetId, lastBounds } = browser;
  let pageSize = size;
  let pageScale = 1;
  let contentSize = size;
  /** How much larger the whole window is than its page. */
  let frame: Size = { width: 0, height: 0 };
  let minimised = false;
  let rest: NodeJS.Timeout | undefined;

  const look = async () => {
    const [{ windowId, bounds }, { screenInfos }] = await Promise.all([
      devtools.send('Browser.getWindowForTarget', { targetId }),
      page.send('Emulation.getScreenInfos'),
    ]);
    const { left = 0, top = 0, width = 0, height = 0, windowState } = bounds;
    return { windowId, outer: { left, top, width, height }, state: windowState, screens: screenInfos };
  };
  const setBounds = async (bounds: Partial<Bounds> | { readonly windowState: 'normal' }) => {
    const { windowId } = await look();
    await devtools.send('Browser.setWindowBounds', { windowId, bounds });
  };
  /** Ends the maximised state, in which no size can be set. Returns false when the desktop keeps the window maximised. */
  const makeNormal = async (): Promise<boolean> => {
    const isNormal = async () => (await look()).state === 'normal';
    if (await isNormal()) return true;
    await setBounds({ windowState: 'normal' });
    for (const end = performance.now() + normalWithinMs; performance.now() < end; await wait(20)) {
      if (await isNormal()) return true;
    }
    return false;
  };

  const uncountedTitleBar = (): number => (frame.height < 5 ? assumedTitleBarHeight : 0);
  const choosePlace = ({ width, height }: Size, screen: Screen, wanted?: Bounds) => {
    const titleBar = uncountedTitleBar();
    const corner = wanted && { left: wanted.left, top: wanted.top - titleBar };
    const { left, top } = placeOnScreen({ width, height: height + titleBar }, screen, corner);
    return { left, top: top + titleBar };
  };

  /** Returns the size closest to `wanted` that the page and the screen allow. */
  const limit = (wanted: Size, { availWidth, availHeight }: Screen): Size => {
    const taken = { ...frame, height: frame.height + uncountedTitleBar() };
    return chooseAllowedSize(wanted, contentSize, subtract({ width: availWidth, height: availHeight }, taken), rules);
  };
  const setContentSize = async (content: Size) => {
    const { windowId } = await look();
    await devtools.send('Browser.setContentsSize', { windowId, ...content });
    contentSize = content;
    await scalePage(content);
    // `pageSize` is set here already: the page reports its new size only with its next frame, and the player might close the
    // window before that.
    pageSize = { width: Math.round(content.width / pageScale), height: Math.round(content.height / pageScale) };
  };
  const scalePage = async (content: Size) => {
    const scale = choosePageScale(content, rules);
    // Smaller differences only come from rounding to whole pixels.
    if (Math.abs(scale - pageScale) < 0.002) return;
    pageScale = scale;
    await page.send('Emulation.setDeviceMetricsOverride', { width: 0, height: 0, deviceScaleFactor: 0, mobile: false, scale });
  };

  const keepShape = async () => {
    const { outer, state, screens } = await look();
    const content = { width: Math.round(pageSize.width * pageScale), height: Math.round(pageSize.height * pageScale) };
    // Only a normal window has to keep the page's aspect ratio. A maximised one fills the screen.
    if (state === 'normal') {
      frame = subtract(outer, content);
      const allowed = limit(content, chooseScreen(screens, outer));
      if (allowed !== content) {
        await setContentSize(allowed);
        return;
      }
      contentSize = content;
    }
    await scalePage(content);
  };

  return {
    get pageSize() {
      return pageSize;
    },
    get minimised() {
      return minimised;
    },
    open: async (painted) => {
      // Some desktops maximise a new window that is as large as the screen, and keep it maximised.
      if (!(await makeNormal())) return;
      const { outer, screens } = await look();
      const isSeen = findScreen(screens, outer) !== undefined;
      // If the window is visible already, the browser itself has opened it at its last position.
      const lastPlace = lastBounds && (isSeen ? outer : lastBounds);
      const screen = chooseScreen(screens, outer, ...(lastPlace ? [lastPlace] : []));
      const unframed = limit(size, screen);
      await setContentSize(unframed);
      // The browser reports the size of its frame only after a size has been set.
      frame = subtract((await look()).outer, unframed);
      await setContentSize(limit(size, screen));
      const isKnown = lastPlace && findScreen(screens, lastPlace);
      const place = choosePlace((await look()).outer, screen, isKnown ? lastPlace : undefined);
      if (!isSeen) await painted;
      await setBounds(place);
    },
    viewChanged: (newSize, isMinimised) => {
      minimised = isMinimised;
      if (isMinimised) return;
      pageSize = newSize;
      clearTimeout(rest);
      rest = setTimeout(() => logUnlessBrowserGone(keepShape()), restMs).unref();
    },
    setOuterSize: async (wanted) => {
      if (!(await makeNormal())) return;
      const { outer, screens } = await look();
      await setContentSize(limit(subtract(wanted, frame), chooseScreen(screens, outer)));
    },
    centre: async () => {
      const { outer, screens } = await look();
      await setBounds(choosePlace(outer, chooseScreen(screens, outer)));
    },
    restore: async () => {
      const { state } = await look();
      if (state === 'minimized') await setBounds({ windowState: 'normal' });
    },
  };
};
