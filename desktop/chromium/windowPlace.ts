/** Where the window stands and how large it is. */
import type { Size } from '../desktop.ts';
import type { Browser } from './browser.ts';
import { chooseAllowedSize, isAllowedSize, type SizeRules } from './contentSize.ts';
import { unlessGone } from './devtools.ts';
import { runInPage } from './runInPage.ts';

interface WindowPlace {
  readonly contentSize: Size;
  readonly minimised: boolean;
  /** The page tells of each change. */
  viewChanged(contentSize: Size, minimised: boolean): void;
  setContentSize(size: Size): Promise<void>;
  setOuterSize(size: Size): Promise<void>;
  centre(): Promise<void>;
  restore(): Promise<void>;
}

interface Surroundings {
  /** What of the window is not the page. */
  readonly frame: Size;
  /** The part of the screen that windows may cover. */
  readonly screen: Size & { readonly left: number; readonly top: number };
}

const readSurroundings = `() => ({
  frame: { width: outerWidth - innerWidth, height: outerHeight - innerHeight },
  screen: { left: screen.availLeft, top: screen.availTop, width: screen.availWidth, height: screen.availHeight },
})`;

// A drag that pauses for this long has come to rest.
const restMs = 250;

export const createWindowPlace = ({ devtools, page, targetId }: Browser, size: Size, rules: SizeRules): WindowPlace => {
  let contentSize = size;
  let allowedSize = size;
  let minimised = false;
  let rest: NodeJS.Timeout | undefined;

  const findWindow = () => devtools.send('Browser.getWindowForTarget', { targetId });
  const setContentSize = async ({ width, height }: Size) => {
    const { windowId } = await findWindow();
    await devtools.send('Browser.setContentsSize', { windowId, width, height });
  };
  const look = () => runInPage<Surroundings>(page, readSurroundings);

  const keepShape = async () => {
    const { bounds } = await findWindow();
    // A maximised window fills the screen, whatever its shape.
    if (bounds.windowState !== 'normal') return;
    if (isAllowedSize(contentSize, rules)) {
      allowedSize = contentSize;
      return;
    }
    const { frame, screen } = await look();
    const room = { width: screen.width - frame.width, height: screen.height - frame.height };
    await setContentSize(chooseAllowedSize(contentSize, allowedSize, room, rules));
  };

  return {
    get contentSize() {
      return contentSize;
    },
    get minimised() {
      return minimised;
    },
    viewChanged: (newSize, isMinimised) => {
      minimised = isMinimised;
      if (isMinimised) return;
      contentSize = newSize;
      clearTimeout(rest);
      rest = setTimeout(() => unlessGone(keepShape()), restMs).unref();
    },
    setContentSize,
    setOuterSize: async ({ width, height }) => {
      const { windowId, bounds } = await findWindow();
      if (bounds.windowState !== 'normal') {
        await devtools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
      }
      const { frame } = await look();
      const room = { width: width - frame.width, height: height - frame.height };
      await setContentSize(isAllowedSize(room, rules) ? room : chooseAllowedSize(room, allowedSize, room, rules));
    },
    centre: async () => {
      const { windowId, bounds } = await findWindow();
      const { screen } = await look();
      const { width = 0, height = 0 } = bounds;
      const left = Math.round(screen.left + Math.max(0, screen.width - width) / 2);
      const top = Math.round(screen.top + Math.max(0, screen.height - height) / 2);
      await devtools.send('Browser.setWindowBounds', { windowId, bounds: { left, top } });
    },
    restore: async () => {
      const { windowId, bounds } = await findWindow();
      if (bounds.windowState !== 'minimized') return;
      await devtools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
    },
  };
};
