/** Where the window stands and how large it is. All sizes are in the desktop's pixels but those that are called the page's. */
import type { Size } from '../desktop.ts';
import type { Browser } from './browser.ts';
import { chooseAllowedSize, choosePageScale, type SizeRules } from './contentSize.ts';
import { unlessGone } from './devtools.ts';
import { type Bounds, chooseScreen, findScreen, placeOnScreen, type Screen } from './screens.ts';

interface WindowPlace {
  readonly pageSize: Size;
  readonly minimised: boolean;
  /** Gives the window its size and its place. One that is out of sight appears there once it is painted. */
  open(painted: Promise<void>): Promise<void>;
  /** The page tells of each change. */
  viewChanged(pageSize: Size, minimised: boolean): void;
  setOuterSize(size: Size): Promise<void>;
  centre(): Promise<void>;
  restore(): Promise<void>;
}

// A drag that pauses for this long has come to rest.
const restMs = 250;

// On Linux the browser counts no title bar that the desktop draws. It shows by pushing a high window off the screen.
const highestTitleBar = 60;

const subtract = (size: Size, other: Size): Size => ({ width: size.width - other.width, height: size.height - other.height });

export const createWindowPlace = (browser: Browser, size: Size, rules: SizeRules): WindowPlace => {
  const { devtools, page, targetId, lastBounds } = browser;
  let pageSize = size;
  let pageScale = 1;
  let contentSize = size;
  /** What of the window is not the page. */
  let frame: Size = { width: 0, height: 0 };
  let uncountedTitleBar = 0;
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

  /** The nearest size that page and screen allow. */
  const limit = (wanted: Size, { availWidth, availHeight }: Screen): Size => {
    const taken = { ...frame, height: frame.height + uncountedTitleBar };
    return chooseAllowedSize(wanted, contentSize, subtract({ width: availWidth, height: availHeight }, taken), rules);
  };
  const setContentSize = async (content: Size) => {
    const { windowId } = await look();
    await devtools.send('Browser.setContentsSize', { windowId, ...content });
    contentSize = content;
    await scalePage(content);
  };
  const scalePage = async (content: Size) => {
    const scale = choosePageScale(content, rules);
    // Whole pixels never fit quite.
    if (Math.abs(scale - pageScale) < 0.002) return;
    pageScale = scale;
    await page.send('Emulation.setDeviceMetricsOverride', { width: 0, height: 0, deviceScaleFactor: 0, mobile: false, scale });
  };

  const keepShape = async () => {
    const { outer, state, screens } = await look();
    const content = { width: Math.round(pageSize.width * pageScale), height: Math.round(pageSize.height * pageScale) };
    // A maximised window fills the screen, whatever its shape.
    if (state === 'normal') {
      frame = subtract(outer, content);
      const screen = chooseScreen(screens, outer);
      const below = outer.top + outer.height - screen.availTop - screen.availHeight;
      if (frame.height < 5 && below > 0 && below <= highestTitleBar) uncountedTitleBar = below;
      const allowed = limit(content, screen);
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
      const { outer, screens } = await look();
      const isSeen = findScreen(screens, outer) !== undefined;
      // The browser itself has brought a window that is seen back to its place.
      const lastPlace = lastBounds && (isSeen ? outer : lastBounds);
      const screen = chooseScreen(screens, outer, ...(lastPlace ? [lastPlace] : []));
      const unframed = limit(size, screen);
      await setContentSize(unframed);
      // Only now the browser tells how large its frame is.
      frame = subtract((await look()).outer, unframed);
      await setContentSize(limit(size, screen));
      const isKnown = lastPlace && findScreen(screens, lastPlace);
      const place = placeOnScreen((await look()).outer, screen, isKnown ? lastPlace : undefined);
      if (!isSeen) await painted;
      await setBounds(place);
    },
    viewChanged: (newSize, isMinimised) => {
      minimised = isMinimised;
      if (isMinimised) return;
      pageSize = newSize;
      clearTimeout(rest);
      rest = setTimeout(() => unlessGone(keepShape()), restMs).unref();
    },
    setOuterSize: async (wanted) => {
      const { state } = await look();
      if (state !== 'normal') await setBounds({ windowState: 'normal' });
      const { outer, screens } = await look();
      await setContentSize(limit(subtract(wanted, frame), chooseScreen(screens, outer)));
    },
    centre: async () => {
      const { outer, screens } = await look();
      await setBounds(placeOnScreen(outer, chooseScreen(screens, outer)));
    },
    restore: async () => {
      const { state } = await look();
      if (state === 'minimized') await setBounds({ windowState: 'normal' });
    },
  };
};
