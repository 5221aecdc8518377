/** Facts about this computer that decide how the browser is started. */
import { pageAddressShownAsTitle, pageOrigin } from '../page/origin.ts';

export interface ComputerFactsForBrowserStart {
  /** Whether the program runs as root. */
  readonly isRoot: boolean;
  /** Whether the system can draw the page by software when there is no usable graphics card. */
  readonly systemDraws: boolean;
  /** Whether a window can be opened off the screen. On Linux the window manager would bring it back. */
  readonly canHideWindow: boolean;
}

const onLinux = process.platform === 'linux';

export const computerFactsForBrowserStart: ComputerFactsForBrowserStart = {
  isRoot: process.getuid?.() === 0,
  systemDraws: !onLinux,
  canHideWindow: !onLinux,
};

/**
 * The address that the browser opens first. On Linux the player sees it as the window's first title, so it is the short
 * `pageAddressShownAsTitle`. Elsewhere it is `pageOrigin`, since some computers allow unencrypted pages only on `localhost`.
 */
export const addressOpenedAtBrowserStart = computerFactsForBrowserStart.canHideWindow
  ? `${pageOrigin}/`
  : pageAddressShownAsTitle;
