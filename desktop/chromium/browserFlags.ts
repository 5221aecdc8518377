/** The command line of the browser, chosen so that the player sees a game and no browser. */
import type { Size } from '../desktop.ts';
import { pageAddressShownAsTitle, pageOrigin } from '../page/origin.ts';
import { addressOpenedAtBrowserStart, type ComputerFactsForBrowserStart } from './computerFactsForBrowserStart.ts';
import { assumedTitleBarHeight } from './screens.ts';

export interface BrowserFlagOptions {
  readonly title: string;
  readonly size: Size;
  readonly locale: string;
  readonly headless: boolean;
  /** Whether a test can attach to the page. The browser writes the port into the file DevToolsActivePort in its profile. */
  readonly debuggingPort: boolean;
  /** The port of the local server that serves the page. It isn't part of the page's address. */
  readonly serverPort: number;
  /** True when the browser hasn't stored an earlier position of the window. */
  readonly isFirst?: boolean;
}

const quiet = [
  '--no-first-run',
  '--no-default-browser-check',
  // Without this flag, the browser would show a warning about `--host-resolver-rules`.
  '--test-type',
  '--hide-crash-restore-bubble',
  // Without these flags, swiping on a touchpad would leave the page, and pinching would zoom it.
  '--overscroll-history-navigation=0',
  '--disable-pinch',
  // The browser would otherwise ask for the password of the system's key ring.
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-extensions',
  '--disable-sync',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-breakpad',
  // The page comes from this computer, where a proxy wouldn't find it. Looking for a proxy would also take time.
  '--no-proxy-server',
  // Lets the browser end when its window is closed.
  '--disable-background-mode',
  // Without these flags, the browser would sometimes restart itself on Windows, for example when an administrator starts it. That
  // would break its pipes to the game.
  '--do-not-de-elevate',
  '--edge-skip-compat-layer-relaunch',
  // Makes the window dark even before its first paint.
  '--force-dark-mode',
];

/** Keeps the game running while it is hidden behind the simulator, and lets it play sounds before the first click. */
const awake = [
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
];

const disabledFeatures = [
  // With this feature, the browser would first look for the page's server on the port for HTTPS.
  'HttpsUpgrades',
  'IntensiveWakeUpThrottling',
  'Translate',
  // With these features, the keyboard's media keys would control the game, and not the player's music.
  'HardwareMediaKeyHandling',
  'MediaSessionService',
  // With these features, Edge would ask for an account or use the player's Windows account, and offer its services beside
  // selected text.
  'msForceBrowserSignIn',
  'msImplicitSignin',
  'msWebOOUI',
  // With this feature, Edge would stay in memory after its window has closed.
  'msEdgeStartupBoost',
];

/** Centres the window on a screen of 1920 × 1080, since the screen's real size is unknown until the browser runs. */
const middle = ({ width, height }: Size): string =>
  `${Math.round((1920 - width) / 2)},${Math.round((1080 - height + assumedTitleBarHeight) / 2)}`;

const choosePosition = ({ isFirst, size }: BrowserFlagOptions, { canHideWindow }: ComputerFactsForBrowserStart): string[] => {
  // The window opens off the screen, and becomes visible once its first page is painted. Otherwise the player would first see a
  // grey window with an address as its title.
  if (canHideWindow) return ['--window-position=-10000,-10000'];
  return isFirst ? [`--window-position=${middle(size)}`] : [];
};

export const browserFlags = (options: BrowserFlagOptions, profile: string, machine: ComputerFactsForBrowserStart): string[] => [
  ...quiet,
  ...awake,
  `--disable-features=${disabledFeatures}`,
  `--app=${addressOpenedAtBrowserStart}`,
  `--class=${options.title}`,
  `--user-data-dir=${profile}`,
  `--window-size=${options.size.width},${options.size.height}`,
  ...choosePosition(options, machine),
  `--lang=${options.locale}`,
  `--accept-lang=${options.locale}`,
  '--remote-debugging-pipe',
  `--host-resolver-rules=${[pageAddressShownAsTitle, pageOrigin].map((url) => `MAP ${new URL(url).host}:80 127.0.0.1:${options.serverPort}`)}`,
  ...(options.debuggingPort ? ['--remote-debugging-port=0'] : []),
  ...(options.headless ? ['--headless=new', '--screen-info={1920x1080}'] : []),
  // The browser's own sandbox doesn't work for root.
  ...(machine.isRoot ? ['--no-sandbox'] : []),
  // Lets the browser draw maps even without a graphics card that it can use.
  ...(machine.systemDraws ? [] : ['--enable-unsafe-swiftshader']),
];
