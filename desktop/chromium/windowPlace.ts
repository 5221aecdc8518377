/** Where the window stands and how large it is. All sizes are in the desktop's pixels but those that are called the page's. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Size } from '../desktop.ts';
import type { Browser } from './browser.ts';
import { chooseAllowedSize, choosePageScale, type SizeRules } from './contentSize.ts';
import { unlessGone } from './devtools.ts';
import { type Bounds, chooseScreen, findScreen, highestTitleBar, placeOnScreen, type Screen } from './screens.ts';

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

// On Linux the desktop decides when.
const normalWithinMs = 3000;

// A drag that pauses for this long has come to rest.
const restMs = 250;

const subtract = (size: Size, other: Size): Size => ({ width: size.width - other.width, height: size.height - other.height });

export const createWindowPlace = (browser: Browser, size: Size, rules: SizeRules): WindowPlace => {
  const { devtools, page, targetId, lastBounds } = browser;
  let pageSize = size;
  let pageScale = 1;
  let contentSize = size;
  /** What of the window is not the page. */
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
  /** A maximised window takes no size. False where the desktop keeps it so. */
  const makeNormal = async (): Promise<boolean> => {
    const isNormal = async () => (await look()).state === 'normal';
    if (await isNormal()) return true;
    await setBounds({ windowState: 'normal' });
    for (const end = performance.now() + normalWithinMs; performance.now() < end; await wait(20)) {
      if (await isNormal()) return true;
    }
    return false;
  };

  const uncountedTitleBar = (): number => (frame.height < 5 ? highestTitleBar : 0);
  const choosePlace = ({ width, height }: Size, screen: Screen, wanted?: Bounds) => {
    const titleBar = uncountedTitleBar();
    const corner = wanted && { left: wanted.left, top: wanted.top - titleBar };
    const { left, top } = placeOnScreen({ width, height: height + titleBar }, screen, corner);
    return { left, top: top + titleBar };
  };

  /** The nearest size that page and screen allow. */
  const limit = (wanted: Size, { availWidth, availHeight }: Screen): Size => {
    const taken = { ...frame, height: frame.height + uncountedTitleBar() };
    return chooseAllowedSize(wanted, contentSize, subtract({ width: availWidth, height: availHeight }, taken), rules);
  };
  const setContentSize = async (content: Size) => {
    const { windowId } = await look();
    await devtools.send('Browser.setContentsSize', { windowId, ...content });
    contentSize = content;
    await scalePage(content);
    // The page tells of it with its next frame. The player may close the window before.
    pageSize = { width: Math.round(content.width / pageScale), height: Math.round(content.height / pageScale) };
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
      // Some desktops maximise a window that begins as large as the screen.
      if (!(await makeNormal())) return;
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
      const place = choosePlace((await look()).outer, screen, isKnown ? lastPlace : undefined);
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
